#pragma once

#include "board/gear/GearController.h"
#include "platform/draw/SpriteRenderer.h"

namespace ombrik {

class BoostController;
class ScriptableBoostDetails;

DESCRIBED_ENUM(BoostTypes, Brain)

// Gives a boost to each fitting gear beside it, and takes it back when that gear leaves its side. While it is off the board,
// its boosts stay where they are.
class GearBoostController : public GearController {
    DESCRIBED_CLASS(GearBoostController, GearController)

public:
    ombrik::GearType GearType() const override { return GearType::Boost; }
    bool CanBeFrozen() const override { return true; }
    void Refresh();
    void Help(GearController& gear);  // unless it has such a boost already
    bool Helps(const GearController& gear) const;
    // The boost that it gives to a gear of that kind beside it, as a template; null for none.
    Ref<BoostController> BoostFor(const GearController& neighbor) const;

    void OnBoardChanged() override { Refresh(); }
    void OnDestroyed() override;

    static const BuffComponent& GetBoostData(BoostTypes type);

private:
    const Type& BoostedKind() const;
    void TakeBack(std::vector<Ref<BoostController>> buffs);
    void OnBuffDestroyed(BoostController& buff);

    Ref<SpriteRenderer> DisplaySpriteForegound;
    BoostTypes BoostType{};
    Ref<ScriptableBoostDetails> _scriptableBoost;
    std::vector<Ref<BoostController>> _spawnedBuffs;
};

}  // namespace ombrik
