#pragma once

#include <string>

#include "lobby/chests/ScrollableChestMissionPanel.h"

namespace ombrik {

class BossMissionSO;

// A place in the world that others find by its name: the one that was enabled last.
class Socket : public Component {
    DESCRIBED_CLASS(Socket, Component)

public:
    static Ref<Socket> TryGetSocket(const std::string& name);  // null when there is none

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string _socketName;
};

// A boss's taunts, once the player may fight him. The bubble lies on his figure, above the head, or follows a socket if there is one.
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
