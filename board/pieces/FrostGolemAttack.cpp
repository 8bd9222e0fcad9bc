#include <algorithm>

#include "battlefield/effects/Players.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/modules/GearLockModule.h"
#include "board/pieces/IceGearController.h"
#include "common/utility/MiscUtility.h"
#include "platform/data/Describe.h"
#include "platform/motion/Ease.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

std::vector<Ref<GearController>> pendingTargets;  // an attack is on its way to them
const ResetHook reset([] { pendingTargets.clear(); });

}  // namespace

// Flies to any gear of the board that isn't frozen yet, and freezes it.
class FrostGolemAttack : public Component {
    DESCRIBED_CLASS(FrostGolemAttack, Component)

public:
    void OnFirstFrame() override {
        _gear = ChooseGear();
        if (!_gear) return Destroy(Owner());
        pendingTargets.push_back(_gear);
        const Vec3 goal = _gear->Owner()->Position();
        Owner()->SetRotation(Quaternion::Between({0, 1, 0}, goal - Owner()->Position()));
        Tween::Move(Owner(), goal, _motionTime).SetEase(_motionCurve).OnComplete([this] { Arrive(); });
    }
    void OnDestroyed() override { std::erase(pendingTargets, _gear); }  // also on its way, with the golem

private:
    static Ref<GearController> ChooseGear() {
        std::vector<Ref<GearController>> gears;
        if (const auto board = GearGridController::Instance()) gears = board->GetAllGearsOnBoard();
        std::erase_if(gears, [](const auto& gear) {
            return !gear->CanBeFrozen() || gear->LockModule().IsFrozen() ||
                   std::ranges::find(pendingTargets, gear) != pendingTargets.end();
        });
        if (gears.empty()) return nullptr;
        return MiscUtility::GetRandom(gears);
    }
    void Arrive() {
        if (_gear && IsInCombat()) {  // otherwise the ice would stay through the shop and the next fight
            const auto ice = Instantiate(_ice, _gear->Owner()->Position(), {}, _gear->Owner());
            ice->Owner()->SetLocalScale({1, 1, 1});
            ice->FreezeGearFromCombat(*_gear);
        }
        LeaveBehind(_frostImpact);
        Destroy(Owner());
    }

    Ref<GearController> _gear;
    Ref<IceGearController> _ice;
    Easing _motionCurve = Ease::InQuad;
    float _motionTime = 0.6f;
    Ref<SceneObject> _frostImpact;  // its sound
};
DESCRIBE(FrostGolemAttack, _ice, _motionCurve, _motionTime, _frostImpact)

}  // namespace ombrik
