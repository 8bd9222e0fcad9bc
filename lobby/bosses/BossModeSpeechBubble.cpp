/*
 * Places a boss's taunt bubble on screen and decides when it is seen. Sockets enter a table shared
 * by name when enabled and leave it when disabled. The bubble looks its socket up again in each
 * LateUpdate, so it can switch between following a socket and standing above the figure while it
 * is shown.
 */
#include "lobby/bosses/BossModeSpeechBubble.h"

#include <map>

#include "battlefield/units/UnitFigure.h"
#include "common/localization/Localization.h"
#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(Socket, _socketName)
DESCRIBE(BossModeSpeechBubble, _text, _socketName, _offset)

namespace {

std::map<std::string, Ref<Socket>> allSockets;
const ResetHook forgetSockets([] { allSockets.clear(); });

}  // namespace

Ref<Socket> Socket::TryGetSocket(const std::string& name) {
    const auto found = allSockets.find(name);
    return found == allSockets.end() ? nullptr : found->second;
}

void Socket::OnEnabled() {
    if (!_socketName.empty()) allSockets[_socketName] = this;
}

// With a shared name the entry may belong to another socket: if A and then B registered, disabling
// A must leave B's entry in place.
void Socket::OnDisabled() {
    if (TryGetSocket(_socketName) == this) allSockets.erase(_socketName);
}

void BossModeSpeechBubble::Refresh(const BossMissionSO& mission, ScreenUIState state) {
    const std::string taunt = mission.GetLocalizedTaunt();
    Owner()->SetActive(GetBossModeService()->AB_BossUIActivated() && state == ScreenUIState::Unlocked &&
                       !taunt.empty());
    if (!taunt.empty()) _text->SetText(Localization::GetTranslation(taunt));
}

void BossModeSpeechBubble::LateUpdate() {
    const auto socket = Socket::TryGetSocket(_socketName);
    // Without a camera the socket's place cannot be projected to the screen, so the figure's top
    // is used then as well.
    if (const auto camera = Camera::Main(); camera && socket)
        return Owner()->SetPosition(camera->WorldToScreen(socket->Owner()->Position()) + _offset);
    constexpr float tail = 40;
    RectTransform::Of(*Owner())->SetAnchoredY(Owner()->Parent()->GetComponent<UnitFigure>()->Top() + tail);
}

}  // namespace ombrik
