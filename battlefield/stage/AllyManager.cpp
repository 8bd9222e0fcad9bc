#include "battlefield/stage/AllyManager.h"

#include <algorithm>
#include <cmath>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(AllyManager)

float AllyManager::GetSideBound() const { return CameraManager2D::Instance()->GetLeftBound(); }

void AllyManager::OnFightFinished() {
    const auto scene = Owner()->GetScene();
    if (!scene || !scene->IsLoaded()) return;
    CharacterManager::OnFightFinished();
    if (_successSource) _successSource->Play();
    const float seconds = 1.8f + Remains::SecondsToWatch();
    std::vector<Ref<TroopController>> cheering;
    for (std::size_t i = AllCharacters().size(); i-- > 0;) {
        const auto unit = AllCharacters()[i];
        if (unit && TroopHelper::IsBossOrStructure(*unit)) continue;
        Forget(i);
        if (!unit) continue;
        cheering.push_back(unit);
        if (unit->AnimationController) unit->AnimationController->SetBool("Success", true);
        Tween::DelayedCall(seconds + Random::Shared().Float(-0.2f, 0.2f),
                           [unit] { unit->HealthController->KillThis(); })
            .SetRealTime()
            .BindTo(unit);
    }
    if (cheering.empty()) return;
    _cheersUntil = Clock::UnscaledTime() + seconds;
    if (Display::IsOpen()) StepApart(std::move(cheering));
}

double AllyManager::CheersFor() const { return std::max(_cheersUntil - Clock::UnscaledTime(), 0.0); }

// Arranges the units in rows, so that each can be seen, and sends home for whom there is no room. Units that can't walk keep
// their place. Whatever great has fallen lies in front of them.
void AllyManager::StepApart(std::vector<Ref<TroopController>> units) const {
    constexpr float widest = 1.5f, narrowest = 1.25f, margin = 1.2f, seconds = 0.45f;
    constexpr std::size_t rows = 4;
    const float nearest = Remains::SecondsToWatch() > 0 ? 1.8f : 0.7f;
    const float delay = 0.6f * Remains::SecondsToWatch();  // nobody steps before what falls
    std::erase_if(units, [](const auto& unit) { return !unit->MovementController; });
    for (const auto& unit : units) unit->MovementController->AddMovementBlocker(this);
    const auto view = CameraManager2D::Instance();
    const float width = view->Field().Width - 2 * margin;
    SendHome(units, rows * static_cast<std::size_t>(std::max(width / narrowest, 1.0f)));
    std::ranges::sort(units, {}, [](const auto& unit) { return unit->Owner()->Position().X; });
    const auto columns = static_cast<float>((units.size() + rows - 1) / rows);
    const float step = std::min(widest, width / columns);
    const float middle = std::max(view->Cam()->Owner()->Position().X, view->Field().Center().X);
    const float left = middle - step * (columns - 0.5f) / 2;
    for (std::size_t i = 0; i < units.size(); ++i) {
        const auto column = static_cast<float>(i / rows), row = static_cast<float>(i % rows);
        const float depth = row / static_cast<float>(rows - 1);
        const Vec3 place{left + step * (column + (i % 2 == 0 ? 0 : 0.5f)),
                         std::lerp(YSpawnRange().Y, YSpawnRange().X + nearest, depth), 0};
        Tween::Move(units[i]->Owner(), place, seconds).SetDelay(delay).SetEase(Ease::InOutQuad).SetRealTime();
    }
}

// Of each kind as many stay as it has had in the fight, so that the host looks like the army.
void AllyManager::SendHome(std::vector<Ref<TroopController>>& units, std::size_t room) const {
    if (units.size() <= room) return;
    std::ranges::stable_sort(units, {}, [](const auto& unit) { return unit->ItemID(); });
    std::vector<Ref<TroopController>> staying;
    const std::size_t all = units.size();
    for (std::size_t i = 0; i < all; ++i) {
        const auto& unit = units[i];
        if ((i + 1) * room / all > i * room / all) {
            staying.push_back(unit);
            continue;
        }
        constexpr float pace = 9;  // in units a second
        const Vec3 place = unit->Owner()->Position();
        const float goal = GetSideBound() - 3;  // out of sight, however broad he is
        Tween::Move(unit->Owner(), Axis::X, goal, std::max(place.X - goal, 0.1f) / pace)
            .SetDelay(0.1f)
            .SetEase(Ease::InQuad)
            .SetRealTime()
            .OnStart([unit] {
                unit->MovementController->Face(false);
                if (!unit->AnimationController) return;
                unit->AnimationController->SetBool("Success", false);
                unit->AnimationController->SetBool("Running", true);
            });
    }
    units = std::move(staying);
}

}  // namespace ombrik
