/*
 * Drives what a spawner gear shows: its production number with colours and change feedback, the
 * low production warning, the rotation speed of its chain and the fill of its icon. ShowProduction
 * remembers the rounded number, and ShowForecast compares with it, so a forecast is measured
 * against the last production shown. The warning and the power load both set the rotation speed,
 * and IsLowProductionWarningOn together with the shop state decides which of them may. Speeds are
 * stored in the chain and passed to its gears only when they change. The fill runs apart from all
 * this, through UpdateFill and ShowFill.
 */
#include "board/production/ProductionDisplayModule.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearScoreModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerController.h"
#include "board/production/ProductionChangeLabel.h"
#include "board/production/ProductionFeedback.h"
#include "board/production/ProductionVariants.h"
#include "board/production/SpawnerProductionCalculator.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Applies to the raw rate. A smaller change still gets feedback if it moves the rounded number.
constexpr float PRODUCTION_CHANGE_EPSILON = 0.0001f;

// Without a state manager this counts as not being in the shop.
bool IsInShop() {
    const auto states = GameStateManager::Instance();
    return states && states->CurrentGameState() == GameState::Store;
}

}  // namespace

// The spawner's object needs a reference container with a value text. The text colour is read
// through _parts, so _parts must stay declared before _textColor. It is taken before tinting
// starts and is the colour to return to.
ProductionDisplayModule::ProductionDisplayModule(GearSpawnerController& spawner, Vec2 fillRemap)
    : AGearModule(spawner),
      _spawner(spawner),
      _parts(spawner.Owner()->GetComponent<GearSpawnerReferenceContainer>()),
      _textColor(_parts->ValueDisplayText->Color()) {
    _parts->ValueDisplayRoot->SetActive(false);
    // Starting from the sprite's own properties keeps its other values when ShowFill writes the
    // whole set back.
    if (_parts->FillSprite) _fillProperties = _parts->FillSprite->Properties();
    _fillProperties.SetVector("_RemapY", fillRemap);
}

// The phases

void ProductionDisplayModule::OpenInShop() {
    _parts->ValueDisplayRoot->SetActive(_spawner.IsActiveProducer());
    // With the power loss formula or the warning on, the speed carries a meaning of its own and
    // must survive the opening of the shop.
    if (!GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula &&
        !IsLowProductionWarningOn())
        Gear.RotationModule().ResetRotationSpeedMultiplier();
}

void ProductionDisplayModule::CloseAfterShop() {
    Hide();
    // What follows undoes RefreshLowProductionVisuals, which does nothing either while the warning
    // is off.
    if (!IsLowProductionWarningOn()) return;
    Gear.VisualModule().SetLowProductionGlow(false);
    Gear.VisualModule().SetLowProductionTextPulse(_parts->ValueDisplayRoot, false);
    _parts->ValueDisplayText->SetColor(_textColor);
    // Cleared directly, as the board resets its own state below. The first low value in the next
    // shop then counts as a change again.
    _wasLowProduction = false;
    Gear.RotationModule().SetRotationSpeedMultiplier(1);
    if (const auto board = GearGridController::Instance()) board->ResetLowProductionGlobalState();
}

void ProductionDisplayModule::Hide() { _parts->ValueDisplayRoot->SetActive(false); }

// The production as a number

void ProductionDisplayModule::ShowProduction(float oldValue, float newValue, const std::string& text) {
    // Must run on each update, even if nothing is played, because it stores the number that later
    // changes and forecasts are compared with.
    PlayProductionChangeFeedback(oldValue, newValue);
    _parts->ValueDisplayText->SetText(text);
    UpdateProductionDisplayHighlight();
}

// Green where it would rise, red where it would fall.
void ProductionDisplayModule::ShowForecast(std::optional<float> production, const std::string& text) {
    // An empty forecast ends the preview, and the display falls back to being visible only in the
    // shop for an active producer.
    _showsForecast = production.has_value();
    _parts->ValueDisplayRoot->SetActive(_showsForecast || (IsInShop() && _spawner.IsActiveProducer()));
    _parts->ValueDisplayText->SetText(text);
    // Sets the usual colour and scale first. The lines below override them only if the forecast
    // differs, so this order also clears the tint of an earlier forecast.
    UpdateProductionDisplayHighlight();
    if (!production || !_spawner.IsActiveProducer()) return;
    // Compares rounded numbers: with 0.4 shown, a forecast of 0.6 gives +0.2 and the high colour.
    // _shownNumber stays as it is, since nothing has been produced yet.
    const float change = _spawner.RoundToDisplayPrecision(*production) - _shownNumber;
    if (change == 0) return;
    _parts->ValueDisplayText->SetColor(change > 0 ? _parts->HighProductionColor : _parts->LowProductionColor);
    Gear.VisualModule().SetProductionTextRestScale(_parts->ValueDisplayRoot, _parts->HighProductionTextScale);
}

void ProductionDisplayModule::PlayProductionChangeFeedback(float oldValue, float newValue) {
    // Both exchanges come before the first return, so the remembered state stays current even when
    // no feedback plays.
    const bool wasShown = std::exchange(_shownOnBoardAtLastUpdate, _spawner.IsActiveProducer());
    const float number = _spawner.RoundToDisplayPrecision(newValue);
    // The difference of the rounded numbers is what the player sees. If one decimal is shown,
    // going from 0.44 to 0.46 reads as 0.4 to 0.5, a change of 0.1 and not 0.02.
    const float change = number - std::exchange(_shownNumber, number);
    if (std::abs(newValue - oldValue) < PRODUCTION_CHANGE_EPSILON && change == 0) return;
    // The rounded change picks the direction; if it is zero, the raw values decide.
    if (_parts->ValueDisplayAnimator)
        _parts->ValueDisplayAnimator->SetTrigger(change > 0 || (change == 0 && newValue > oldValue)
                                                     ? "IncrementPowerLoss"
                                                     : "DeincrementPowerLoss");
    // The label and the event need an active producer both now and at the last update. Otherwise
    // placing or removing a gear would look like a gain or a loss.
    if (!wasShown || !_shownOnBoardAtLastUpdate) return;
    const bool showsSeconds = GetRemoteConfiguration<ABTestingProductionGearDisplay>()->DisplayMode ==
                              ProductionDisplayMode::SECONDS_PER_PRODUCTION;
    if (_parts->ChangeLabel && change != 0 && !showsSeconds &&
        GetRemoteConfiguration<HighProductionHighlightConfig>()->ShowProductionChangeLabel)
        _parts->ChangeLabel->Show(change);
    // Listeners get the raw difference, also when the label is off or the rounded number has not
    // moved.
    GearSpawnerController::OnAnyProductionFeedback.Raise(newValue - oldValue);
}

// Low wins over high. With thresholds of 0.1 and 0.4, 0.05 is low, 0.1 is normal because low is
// strictly below, and 0.4 is already high. A value that is not high also brings the scale back to
// 1.
void ProductionDisplayModule::UpdateProductionDisplayHighlight() {
    const float value = _spawner.RoundedDisplayValue();
    const auto highlight = GetRemoteConfiguration<HighProductionHighlightConfig>();
    const bool isLow = IsLowProductionWarningOn() &&
                       value < GetRemoteConfiguration<LowProductionWarningConfig>()->ProductionThreshold;
    const bool isHigh = !isLow && highlight->Enabled && value >= highlight->ProductionThreshold;
    _parts->ValueDisplayText->SetColor(isLow    ? _parts->LowProductionColor
                                       : isHigh ? _parts->HighProductionColor
                                                : _textColor);
    Gear.VisualModule().SetProductionTextRestScale(_parts->ValueDisplayRoot,
                                                   isHigh ? _parts->HighProductionTextScale : 1);
}

bool ProductionDisplayModule::IsLowProductionWarningOn() {
    if (!GetRemoteConfiguration<LowProductionWarningConfig>()->Enabled) return false;
    const auto board = GearGridController::Instance();
    // The board can suppress the warning for the moment; without a board the config alone decides.
    return !board || !board->HidesLowProductionNow();
}

void ProductionDisplayModule::RefreshLowProductionVisuals() {
    if (!IsLowProductionWarningOn() || !IsInShop()) return;
    // A spawner that is not an active producer never counts as low, or its small value would raise
    // a warning.
    const bool isLow = _spawner.IsActiveProducer() &&
                       _spawner.RoundedDisplayValue() <
                           GetRemoteConfiguration<LowProductionWarningConfig>()->ProductionThreshold;
    Gear.VisualModule().SetLowProductionGlow(isLow);
    Gear.VisualModule().SetLowProductionTextPulse(_parts->ValueDisplayRoot, isLow);
    const float speed = isLow ? GetRemoteConfiguration<ABTestingPowerLoadAnimation>()->MinAnimationSpeed : 1;
    Gear.RotationModule().SetRotationSpeedMultiplier(speed);
    const auto board = GearGridController::Instance();
    // The whole meshing chain takes the speed of this gear. A gear without a peg changes only
    // itself.
    if (board && Gear.CurrentPeg())
        ApplyChainRotationSpeed(board->ChainOf(*Gear.CurrentPeg(), ChainKind::Meshing), speed);
    // The exchange stands first so that the new state is stored even without a board. The board is
    // told only when the state flips.
    if (std::exchange(_wasLowProduction, isLow) != isLow && board) board->RefreshGlobalLowProductionState();
}

// Gears of a chain with a high load turn more slowly.
void ProductionDisplayModule::ApplyPowerLoadRotationSpeed() {
    if (IsLowProductionWarningOn() && IsInShop()) return;  // the speed shows low production then
    // Needs a board and a gear that sits on a peg.
    GearChain& chain = GearGridController::Instance()->ChainOf(*Gear.CurrentPeg(), ChainKind::Meshing);
    const float speed = ComputePowerLoadSpeed(chain);
    // Set directly, because ApplyChainRotationSpeed returns early if the chain already has this
    // speed.
    Gear.RotationModule().SetRotationSpeedMultiplier(speed);
    ApplyChainRotationSpeed(chain, speed);
}

// The speed is ((load + 1) / spawners) ^ Intensity within the configured range. With an Intensity
// of 0.75, one spawner and one plain gear give 2 ^ 0.75 = 1.68, and a second spawner brings it to
// 1.
float ProductionDisplayModule::ComputePowerLoadSpeed(const GearChain& chain) {
    const auto config = GetRemoteConfiguration<ABTestingPowerLoadAnimation>();
    float spawners = 0, load = 0;
    for (const auto& each : chain.Gears) {
        const GearController& gear = *each;
        if (gear.GetType().Is(GearSpawnerController::StaticType()))
            ++spawners;
        else
            load += gear.GearType() == GearType::Producer
                        ? gear.ScoreModule().ScoreValue() * config->ProductionWeightScale
                        : 1;
    }
    // A chain without spawners counts as having one, which avoids a division by zero.
    spawners = std::max(spawners, 1.0f);
    // The speed without load. If it lies below the minimum, the curve is shifted up to start
    // there, so that load still makes a difference instead of being clamped away. Nine spawners
    // give 0.19; with a minimum of 0.2 and a load of 1 the speed is 0.2 + (0.32 - 0.19) = 0.33.
    const float base = std::pow(1 / spawners, config->Intensity);
    const float loaded = std::pow(std::max((load + 1) / spawners, 0.0f), config->Intensity);
    const float speed =
        base < config->MinAnimationSpeed ? config->MinAnimationSpeed + (loaded - base) : loaded;
    return std::isfinite(speed) ? Clamp(speed, config->MinAnimationSpeed, config->MaxAnimationSpeed)
                                : config->MinAnimationSpeed;
}

// So that gears never seem to turn more slowly than the spinners push them.
float ProductionDisplayModule::ComputeMinRotationSpeedMultiplier(GearChain& chain) {
    // Speed bursts are included, so the minimum rises with them. At 4 pushes per second of 90
    // degrees each and a base speed of 270, it is 360 / 270 + 0.1 = 1.43.
    const auto config = GetRemoteConfiguration<ABTestingPowerLoadAnimation>();
    const float degreesPerSecond = SpawnerProductionCalculator::CalculateChainTicksPerSecond(chain, true) *
                                   GearGridController::Instance()->RotationDegreesPerTick();
    // Zero sets no lower bound of its own, for a chain that is not pushed or a base speed that
    // cannot divide.
    if (config->BaseRotationSpeed <= 0 || degreesPerSecond <= 0) return 0;
    return degreesPerSecond / config->BaseRotationSpeed + config->SpinnerSyncSpeedOffset;
}

void ProductionDisplayModule::ApplyChainRotationSpeed(GearChain& chain, float speedMultiplier) {
    // Gears of one chain may ask for the same speed one after another; only the first call does
    // the work. The minimum is not computed again either until the speed changes.
    if (chain.RotationSpeed == speedMultiplier) return;
    chain.RotationSpeed = speedMultiplier;
    const float minimum = ComputeMinRotationSpeedMultiplier(chain);
    for (const auto& gear : chain.Gears) {
        if (!gear) continue;
        GearRotationModule& rotation = gear->RotationModule();
        rotation.SetMinRotationSpeedMultiplier(minimum);
        rotation.SetRotationSpeedMultiplier(speedMultiplier);
    }
}

// The energy gathered so far

void ProductionDisplayModule::SetFillSpriteInstances(std::vector<Ref<SpriteRenderer>> sprites) {
    _fillSpriteInstances = std::move(sprites);
    // New sprites must get the fill at once, since UpdateFill skips changes that are too small to
    // see.
    ShowFill();
}

void ProductionDisplayModule::UpdateFill(float target, bool isLocked) {
    // Covers a fifth of the remaining way in a frame of 1/60 second. The clamp keeps frames longer
    // than 1/12 second from overshooting.
    const float step = Clamp01(12 * static_cast<float>(Clock::DeltaTime()));
    _fillValue = isLocked ? 0 : _fillValue + (target - _fillValue) * step;
    // Compares with the value last written, so slow changes add up until they show. EmptyFill only
    // sets the value and becomes visible here. The initial -1 forces the first write.
    if (std::abs(_fillValue - _shownFillValue) > 0.002f) ShowFill();
}

void ProductionDisplayModule::ShowFill() {
    _shownFillValue = _fillValue;
    _fillProperties.SetFloat("_ClipUvDown", Clamp01(_fillValue));
    if (_parts->FillSprite) _parts->FillSprite->SetProperties(_fillProperties);
    for (const auto& sprite : _fillSpriteInstances) {
        if (sprite) sprite->SetProperties(_fillProperties);
    }
}

}  // namespace ombrik
