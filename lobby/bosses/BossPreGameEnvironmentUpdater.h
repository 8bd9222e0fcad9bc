#pragma once

#include <unordered_map>

#include "platform/scene/Component.h"

namespace ombrik {

class BossMissionSO;

// Shows the world of the chosen boss instead of the lobby's.
class BossPreGameEnvironmentUpdater : public Component {
    DESCRIBED_CLASS(BossPreGameEnvironmentUpdater, Component)

public:
    void UpdateEnvironment(const BossMissionSO& mission);
    void OnBossCanvasClosed() const;

private:
    void HideAll() const;
    static void ShowLobby(bool isShown);

    std::unordered_map<const BossMissionSO*, Ref<SceneObject>> _instanciedEnvironments;
};

}  // namespace ombrik
