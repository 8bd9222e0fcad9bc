#include "battlefield/stage/AllyManager.h"

#include <algorithm>
#include <cmath>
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

namespace {

constexpr float CheerSeconds = 1.8f;

}  // namespace

float AllyManager::GetSideBound() const { return CameraManager2D::Instance()->GetLeftBound(); }

void AllyManager::OnFightFinished() {
    const auto scene = Owner()->GetScene();
    if (!scene || !scene->IsLoaded()) return;
    CharacterManager::OnFightFinished();
    if (_successSource) _successSource->Play();
    std::vector<Ref<TroopController>> cheering;
    for (std::size_t i = AllCharacters().size(); i-- > 0;) {
        const auto unit = AllCharacters()[i];
        if (unit && TroopHelper::IsBossOrStructure(*unit)) continue;
        Forget(i);
        if (!unit) continue;
        cheering.push_back(unit);
        if (unit->AnimationController) unit->AnimationController->SetBool("Success", true);
        Tween::DelayedCall(CheerSeconds + Random::Shared().Float(-0.2f, 0.2f),
                           [unit] { unit->HealthController->KillThis(); })
            .SetRealTime()
            .BindTo(unit);
    }
    if (cheering.empty()) return;
    _cheersUntil = Clock::UnscaledTime() + CheerSeconds;
    if (Display::IsOpen()) StepApart(std::move(cheering));
}

bool AllyManager::IsCheering() const { return Clock::UnscaledTime() < _cheersUntil; }

// Arranges the units in rows, so that each can be seen. Units that can't walk keep their place.
void AllyManager::StepApart(std::vector<Ref<TroopController>> units) const {
    constexpr std::size_t rows = 4;
    constexpr float widest = 1.5f, margin = 1.2f, nearest = 0.7f, seconds = 0.45f;
    std::erase_if(units, [](const auto& unit) { return !unit->MovementController; });
    std::ranges::sort(units, {}, [](const auto& unit) { return unit->Owner()->Position().X; });
    const auto view = CameraManager2D::Instance();
    const auto columns = static_cast<float>((units.size() + rows - 1) / rows);
    const float step = std::min(widest, (view->Field().Width - 2 * margin) / columns);
    const float left = view->Cam()->Owner()->Position().X - step * (columns - 0.5f) / 2;
    for (std::size_t i = 0; i < units.size(); ++i) {
        const auto column = static_cast<float>(i / rows), row = static_cast<float>(i % rows);
        const float depth = row / (rows - 1);
        const Vec3 place{left + step * (column + (i % 2 == 0 ? 0 : 0.5f)),
                         std::lerp(YSpawnRange().Y, YSpawnRange().X + nearest, depth), 0};
        units[i]->MovementController->AddMovementBlocker(this);
        Tween::Move(units[i]->Owner(), place, seconds).SetEase(Ease::InOutQuad).SetRealTime();
    }
}

}  // namespace ombrik
