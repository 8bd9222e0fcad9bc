/*
 * Draws the reach of a targeted spell for as long as its gear is pressed. OnGearPressed asks
 * IsShownFor whether to track the gear and stores the half width; LateUpdate then lets the
 * indicator follow the gear each frame and hides it once the pointer is released. The press
 * connection lives from OnEnabled to OnDisabled.
 */
#include "battlefield/spells/SpellRangeIndicator.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopHelper.h"
#include "board/input/GearInputController.h"
#include "board/production/GearSpawnerController.h"
#include "platform/core/Event.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// While spells hit only what is below their gear, a pressed gear that aims shows how far it reaches.
class SpellRangeIndicatorController : public Component {
    DESCRIBED_CLASS(SpellRangeIndicatorController, Component)

public:
    // Needs three things at once: the state Combat or Store, spells that hit below, and a spawner
    // with a targeted spell. Other kinds of gear fail the cast and get false.
    static bool IsShownFor(const GearController& gear, const TargetingService& targeting) {
        const GameState state = GameStateManager::Instance()->CurrentGameState();
        if ((state != GameState::Combat && state != GameState::Store) || !targeting.IsSpellBelow())
            return false;
        const auto* spawner = dynamic_cast<const GearSpawnerController*>(&gear);
        return spawner && spawner->IsTargetedSpell();
    }
    void Hide() {
        _trackedGear = nullptr;
        if (_indicator) _indicator->Hide();
    }

    void OnCreated() override {
        _indicator = Instantiate(_indicatorTemplate);
        _indicator->Hide();
    }
    void OnEnabled() override {
        _press = _gearInputController->OnGearPressed.Add(this, &SpellRangeIndicatorController::OnGearPressed);
    }
    void OnDisabled() override { _press = {}; }
    void LateUpdate() override {
        if (!_indicator || !_indicator->IsShown()) return;
        // The pointer is polled instead of waiting for a release event, so the indicator goes
        // wherever the press ends.
        if (_trackedGear && Input::IsPointerHeld())
            Refresh();
        else
            Hide();
    }
    void OnDestroyed() override {
        if (_indicator) Destroy(_indicator->Owner());
    }

private:
    void OnGearPressed(GearController& gear) {
        const auto targeting = GetTargetingService();
        if (!IsShownFor(gear, *targeting)) return;
        _trackedGear = &gear;
        // Read once per press: a range that changes meanwhile shows at the next press.
        _rangeHalfWidth = targeting->SpellBelowRangeDistance();
        Refresh();
    }
    void Refresh() {
        // The marked area reaches from the bottom of the spawn range up to the gear.
        const Vec3 gear = _trackedGear->Owner()->Position();
        const float bottom = TroopHelper::GetCharacterManager(false)->YSpawnRange().X;
        _indicator->Show(gear.X, bottom, gear.Y, _rangeHalfWidth);
    }

    Ref<GearInputController> _gearInputController;
    Ref<SpellRangeIndicator> _indicatorTemplate;
    Ref<SpellRangeIndicator> _indicator;
    Ref<GearController> _trackedGear;
    float _rangeHalfWidth = 0;
    ScopedConnection _press;  // while it is enabled
};
DESCRIBE(SpellRangeIndicatorController, _gearInputController, _indicatorTemplate)

}  // namespace ombrik
