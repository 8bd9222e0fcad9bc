/*
 * Plays the animation that follows an upgrade: objects start on a circle around the gear's card,
 * fly into it one after another, and push it with each hit. Initialize draws the gear from the
 * record taken before the upgrade and starts Play, which launches the flights, waits until none is
 * left in the air, scales the card up and closes the popup. Meanwhile LateUpdate moves the card by
 * the speed that the hits have added. Derived classes supply the number of flights and the
 * objects, and may react to a hit.
 */
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "collection/gears/GearChange.h"
#include "collection/gears/GearView.h"
#include "common/utility/MiscUtility.h"
#include "items/gears/GearService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/motion/Particles.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(UpgradeAnimationPopup, _gearView, _flights, _spawnDelay, _spawnDelayCurve, _sparks, _chargeUpSystem,
         _scaleUpDuration, _scaleUpSize, _scaleUpCurve, _dampening, _accelerationMultiplier,
         _impulsePerGearImpact, onCardHit)
DESCRIBE(CurrencyAnimationPopup, _currenciesPrefab, _amountToSpawn)
DESCRIBE(GearGxpLevelupAnimationPopup)
DESCRIBE(GearRankupAnimationPopup)
DESCRIBE(GearLevelupAnimationPopup, _gearPrefab, _augmentLevelLive)

void UpgradeAnimationPopup::Initialize(const UpgradeReport& report) {
    Show(report.Gear, *report.Before);
    StartRoutine(Play());
}

void UpgradeAnimationPopup::Show(const std::shared_ptr<Gear>& gear, const GearSerializer& record) {
    _gearView->Initialize(gear, record);
    // The same record stands for before and after, so no difference is shown yet.
    ShowGearChange(*_gearView, *gear, record, record);
}

// The card swings back like on a spring.
void UpgradeAnimationPopup::LateUpdate() {
    // A long frame counts as 0.05 s at most. With a dampening of 8 the factor below is then 0.6;
    // from 0.125 s on it would reach zero and turn negative, and the card would jump about.
    const float seconds = std::min(static_cast<float>(Clock::DeltaTime()), 0.05f);
    _gearView->Root()->SetLocalPosition(_position);
    _position = _position + _speed * seconds;
    _speed = (_speed - _position * (_accelerationMultiplier * seconds)) * (1 - _dampening * seconds);
}

Routine UpgradeAnimationPopup::Play() {
    co_await wait::NextFrame();
    for (int i = 0; i < FlightCount(); ++i) {
        Launch(i);
        // Runs from 0 to just below 1, here 11/12 for the last of 12 flights, so the curve can
        // change the pace of the launches. Without flights the loop, and with it the division, is
        // skipped.
        const float part = static_cast<float>(i) / static_cast<float>(FlightCount());
        co_await wait::Seconds(_spawnDelay * _spawnDelayCurve.Evaluate(part));
    }
    co_await wait::Until([this] { return _inFlight == 0; });
    co_await wait::Seconds(0.25);
    _gearView->FadeVFXColors(_scaleUpDuration);
    _chargeUpSystem->Play();
    // The punch of the last hit takes 0.6 s and may still be running after the wait of 0.25 s. It
    // would fight with the growth over the same scale.
    Tween::KillAll(_gearView->Owner());
    co_await Tween::Scale(_gearView->Owner(), _scaleUpSize, _scaleUpDuration).SetEase(_scaleUpCurve);
    Close();
}

void UpgradeAnimationPopup::Launch(int index) {
    constexpr float distance = 1500;
    const float angle = Random::Looks().Float(0, 2 * std::numbers::pi_v<float>);
    const Vec2 from{std::cos(angle), std::sin(angle)};
    const Ref<SceneObject> object = Spawn(index, _flights);
    object->SetLocalPosition({from.X * distance, from.Y * distance, 0});
    object->SetLocalScale(Vec3{1, 1, 1} * Random::Looks().Float(0.65f, 0.9f));
    // Play waits for this count to return to 0, so each launch needs its matching decrement in
    // OnComplete.
    ++_inFlight;
    Tween::Move(object, _gearView->Root()->Position(), 1)
        .SetEase(Ease::InCubic)
        .BindTo(this)
        .OnComplete([this, object, from] {
            --_inFlight;
            Destroy(object);
            // The object came from this side, so the opposite direction pushes the card the way
            // the object was flying.
            Hit(from * -1);
        });
}

void UpgradeAnimationPopup::Hit(Vec2 direction) {
    AddImpulse(direction * _impulsePerGearImpact);
    OnHit();
    const auto card = _gearView->Owner();
    // A hit can interrupt the punch of the one before. The scale is set back to 1 after the kill,
    // or the card would keep a size from the middle of that punch.
    Tween::KillAll(card);
    card->SetLocalScale({1, 1, 1});
    Tween::Scale(card, 0.25f, 0.6f).AsPunch();
    _sparks->Owner()->SetPosition(_gearView->Root()->Position());
    _sparks->Play();
    onCardHit.Raise();
}

Ref<SceneObject> CurrencyAnimationPopup::Spawn(int, const Ref<SceneObject>& root) {
    return Instantiate(MiscUtility::GetRandom(_currenciesPrefab, Random::Looks()), root);
}

void GearLevelupAnimationPopup::Initialize(const UpgradeReport& report) {
    constexpr std::size_t most = 10;
    _report = report;
    // OnHit adds experience and levels to this record, so it works on its own copy and leaves the
    // caller's report as it was.
    _report.Before = report.Before->Copy();
    _food = report.Eaten;
    // Shuffling before the cut makes the ten cards a random choice from everything that was fed.
    MiscUtility::Shuffle(_food, Random::Looks());
    _food.resize(std::min(_food.size(), most));
    // Comes last because it starts the routine, whose FlightCount and Spawn read _food.
    UpgradeAnimationPopup::Initialize(report);
}

Ref<SceneObject> GearLevelupAnimationPopup::Spawn(int index, const Ref<SceneObject>& root) {
    const auto card = Instantiate(_gearPrefab, root);
    card->Initialize(_food[static_cast<std::size_t>(index)]);
    card->Button()->SetInteractable(false);
    return card->Owner();
}

void GearLevelupAnimationPopup::OnHit() {
    if (!_augmentLevelLive) return;
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const Ref<RaritySO> rarity = _report.Gear->Rarity();
    GearSerializer& record = *_report.Before;
    const int maxLevel = upgrades.GetMaxLevel(record, rarity);
    // Each card brings an equal share of the total, however many gears were fed: 300 experience
    // shown with 10 cards gives 30 per hit. A hit implies a card, so the size isn't 0 here.
    record.Exp += static_cast<float>(_report.TotalExp / static_cast<double>(_food.size()));
    // One share can be enough for several levels, and the price is asked again for each. With 130
    // experience and a price of 100, the level rises by one and 30 remain. The price has to be
    // subtracted before the level changes, since it depends on the record.
    while (record.Level < maxLevel && record.Exp >= upgrades.GetExpToLevelUp(record, rarity)) {
        record.Exp -= upgrades.GetExpToLevelUp(record, rarity);
        ++record.Level;
    }
    Show(_report.Gear, record);
}

}  // namespace ombrik
