#include "start/GameStart.h"

#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "start/OmbrikContext.h"

namespace ombrik {

DESCRIBE(GameStart, _mainScene)

void GameStart::OnFirstFrame() {
    OmbrikContext::SetMainScene(_mainScene);
    Scenes::Load("Boot");
}

}  // namespace ombrik
