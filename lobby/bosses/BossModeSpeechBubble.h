#pragma once

#include <string>

#include "lobby/chests/ScrollableChestMissionPanel.h"

namespace ombrik {

class BossMissionSO;

// A place in the world that can be found by its name. If several share one, the last that was enabled is found.
class Socket : public Component {
    DESCRIBED_CLASS(Socket, Component)

public:
    static Ref<Socket> TryGetSocket(const std::string& name);  // null when there is none

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string _socketName;
};

// The taunts of a boss that the player may fight. The bubble stands above his head, or follows a socket if there is one.
class BossModeSpeechBubble : public Component {
    DESCRIBED_CLASS(BossModeSpeechBubble, Component)

public:
    void Refresh(const BossMissionSO& mission, ScreenUIState state);

    void LateUpdate() override;

private:
    Ref<Text> _text;
    std::string _socketName;
    Vec3 _offset;
};

}  // namespace ombrik
