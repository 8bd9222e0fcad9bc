#include "start/GameStart.h"

#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "sdk_bridge/CheatSettings.h"
#include "start/OmbrikContext.h"

namespace ombrik {

DESCRIBE(GameStart, _mainScene)

void GameStart::OnFirstFrame() {
    OmbrikContext::SetMainScene(_mainScene);
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
}

}  // namespace ombrik
