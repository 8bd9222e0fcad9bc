/*
 * Estimates how often a spawner releases, from the gears of its chain and the spinners that push
 * it. CalculateNewPath adds up production and subtracts a falloff per gear, while CalculateOldPath
 * multiplies a chained score by the spinner speeds. Both pass energy per push and pushes per
 * second to SpawnsPerSecond, which plays through the push times if a cooldown matters. Partial
 * results are stored in the GearChain, so they must be cleared there when gears, contacts or
 * settings change.
 */
#include "board/production/SpawnerProductionCalculator.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/production/ProductionVariants.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// When spinners push the chain at the beginning of a fight. Their arms begin it together, so many pushes come in groups.
const std::vector<float>& PushTimes(GearChain& chain) {
    // Fifteen turns at a fastest period of 2 seconds cover 30 seconds. Ending at the fastest
    // spinner keeps the list short.
    constexpr float turns = 15;  // of the fastest one; the others make fewer in that time
    if (!chain.PushTimes.empty()) return chain.PushTimes;
    float end = std::numeric_limits<float>::max();
    for (const SpinnerContact& contact : chain.Contacts) {
        const float period = contact.Spinner->GetEffectivePeriodSeconds(contact.SpinnerContacts);
        // Spinners with no positive period never push and must not set the end.
        if (period > 0) end = std::min(end, turns * period);
    }
    for (const SpinnerContact& contact : chain.Contacts) {
        const float period = contact.Spinner->GetEffectivePeriodSeconds(contact.SpinnerContacts);
        const float freePeriod = contact.Spinner->GetEffectivePeriodSeconds(0);
        // Each push delays the next ones alike.
        const float delay = (period - freePeriod) * static_cast<float>(contact.EarlierContacts) /
                            static_cast<float>(contact.SpinnerContacts);
        // The time until the arm first arrives, plus its share of the slowdown from contacts
        // passed before. With a free period of 2, a slowed one of 3, an arm 90 degrees away and 1
        // of 4 contacts passed, it is 0.5 + 0.25 = 0.75 seconds, then 3.75, 6.75 and so on.
        const float first = contact.ArmWay / 360 * freePeriod + delay;
        for (float time = first; time < end && period > 0; time += period) chain.PushTimes.push_back(time);
    }
    // The cooldown count walks forward through the pushes of all spinners, so they must be in
    // order.
    std::ranges::sort(chain.PushTimes);
    return chain.PushTimes;
}

// The release rate when a cooldown follows each release. It costs only the time whose pushes it loses.
float ReleasesWithCooldown(GearChain& chain, float fillsPerSecond, float ticksPerSecond, float cooldown) {
    constexpr float releaseDelay = 1.0f / 60;  // a release comes one frame after its push
    const std::vector<float>& pushes = PushTimes(chain);
    float lostPushes = 0;    // during all cooldowns, if one followed each push
    float mostReleases = 0;  // if each push were enough for one
    float cooldownEnd = 0;
    // The index next only moves forward, since the ends grow with the pushes; this keeps the walk
    // linear. It passes at least push i itself, so next - i - 1 is never negative.
    for (std::size_t i = 0, next = 0; i < pushes.size(); ++i) {
        const float end = pushes[i] + releaseDelay + cooldown;
        while (next < pushes.size() && pushes[next] < end) ++next;
        // With pushes at 0, 1, 2 and 3 seconds and a cooldown of 1.5, the first three lose one
        // push each. That is 3 / 4 of a push, or 0.75 seconds at one push per second. A cooldown
        // of 0.5 would lose none and cost nothing.
        lostPushes += static_cast<float>(next - i - 1);
        // Pushes during a running cooldown cannot release. In the same example only those at 0 and
        // 2 count, which gives 2 releases in 4 seconds.
        if (pushes[i] < cooldownEnd) continue;
        ++mostReleases;
        cooldownEnd = end;
    }
    const auto pushCount = static_cast<float>(pushes.size());
    const float lostSeconds = lostPushes / pushCount / ticksPerSecond;  // by one cooldown
    const float seconds = pushCount / ticksPerSecond;
    // The average loss alone can promise too much when nearly each push fills the spawner. At one
    // fill per second the example gives 1 / 1.75 = 0.57, but the pushes allow only 0.5.
    return std::min(SpawnerProductionCalculator::ApplyCooldown(fillsPerSecond, lostSeconds),
                    mostReleases / seconds);
}

float SpawnsPerSecond(GearChain& chain, float energyPerTick, float ticksPerSecond, float requiredNumber,
                      float cooldown, bool ignoresCooldown) {
    // Without a positive requirement there is no rate to compute, and zero avoids the division.
    if (requiredNumber <= 0) return 0;
    // Energy of 2 at 3 pushes per second with 12 required fills it 0.5 times per second.
    const float fills = std::max(energyPerTick * ticksPerSecond / requiredNumber, 0.0f);
    // Positive fills imply at least one pushing spinner, which the cooldown path needs for its
    // divisions.
    if (ignoresCooldown || cooldown <= 0 || fills <= 0) return fills;
    return ReleasesWithCooldown(chain, fills, ticksPerSecond, cooldown);
}

}  // namespace

float SpawnerProductionCalculator::ApplyCooldown(float fillsPerSecond, float cooldown) {
    if (fillsPerSecond <= 0) return 0;
    // Adds the cooldown to the time of one fill: 0.5 fills per second with 2 seconds become 1 / (2
    // + 2) = 0.25.
    return cooldown <= 0 ? fillsPerSecond : 1 / (1 / fillsPerSecond + cooldown);
}

ProductionCalculationResult SpawnerProductionCalculator::CalculateNewPath(GearChain& chain,
                                                                          const Config& config,
                                                                          float requiredNumber,
                                                                          float cooldown) {
    const float energy = CalculateChainEnergyPerTick(chain, config);
    const float ticks = CalculateChainTicksPerSecond(chain, false);
    return {energy, ticks, energy * ticks,
            SpawnsPerSecond(chain, energy, ticks, requiredNumber, cooldown, config.IgnoreCooldown)};
}

ProductionCalculationResult SpawnerProductionCalculator::CalculateOldPath(GearChain& chain,
                                                                          const Config& config,
                                                                          float requiredNumber,
                                                                          float externalProductionMultiplier,
                                                                          float cooldown) {
    const float energy = CalculateRawOutput(chain, config);
    const float ticks = CalculateChainTicksPerSecond(chain, false);
    // The external multiplier affects only the release rate; the returned energy stays without it.
    // The third value is not computed on this path.
    return {energy, ticks, 0,
            SpawnsPerSecond(chain, energy * externalProductionMultiplier, ticks, requiredNumber, cooldown,
                            config.IgnoreCooldown)};
}

float SpawnerProductionCalculator::CalculateChainEnergyPerTick(GearChain& chain, const Config& config) {
    // A stored value is returned whatever config is passed.
    if (chain.EnergyPerTick) return *chain.EnergyPerTick;
    float falloff = 0, production = 0;
    for (const auto& each : chain.Gears) {
        const GearController& gear = *each;
        const float cost = gear.GearData.UseCustomFalloffMultiplier ? gear.GearData.CustomFalloffMultiplier
                                                                    : config.FalloffMultiplier;
        if (gear.GearType() != GearType::Producer) {
            falloff += cost * GetFalloffMergeTierMultiplier(gear, config);
        } else if (gear.LockModule().IsFrozen()) {
            // A frozen producer adds nothing but still costs, without the production ratio.
            falloff += cost;
        } else {
            production += gear.ScoreModule().ScoreValue() * config.ProdValueMultiplier;
            falloff += cost * config.ProdToFightRatio;
        }
    }
    // Two producers of score 5 at 0.1 give 1; with a base of 1 and a falloff of 0.05 each the
    // energy is 1.9. It is floored at zero before multipliers apply, so they do not work on a
    // negative value.
    float energy = std::max(production + config.BaseEnergy - falloff, 0.0f);
    for (const auto& each : chain.Gears) {
        const GearController& gear = *each;
        // Multipliers come in a second pass because they need the finished sum. Frozen ones are
        // skipped.
        if (gear.ScoreModule().IsMultiplier() && !gear.LockModule().IsFrozen())
            energy = gear.ScoreModule().GetScoreValue(energy);
    }
    return *(chain.EnergyPerTick = energy);
}

float SpawnerProductionCalculator::GetFalloffMergeTierMultiplier(const GearController& gear,
                                                                 const Config& config) {
    // The list starts at tier 2. With 1.5 and 2.25, tier 3 gives 2.25, while tier 1 and tiers past
    // the end give 1.
    const int index = gear.MergeModule().MergeTier() - 2;
    const auto& factors = config.FalloffMergeTierMultipliers;
    return index >= 0 && index < static_cast<int>(factors.size()) ? factors[static_cast<std::size_t>(index)]
                                                                  : 1;
}

float SpawnerProductionCalculator::CalculateChainTicksPerSecond(GearChain& chain, bool includeSpeedBurst) {
    // Only the value without speed bursts is stored or read from the chain, so bursts do not leak
    // into the production figures.
    if (!includeSpeedBurst && chain.TicksPerSecond) return *chain.TicksPerSecond;
    float ticks = 0;
    for (const SpinnerContact& contact : chain.Contacts) {
        const float period = contact.Spinner->GetEffectivePeriodSeconds(contact.SpinnerContacts);
        // Periods of 2 and 4 seconds add up to 0.5 + 0.25 = 0.75 pushes per second.
        if (period > 0)
            ticks += (includeSpeedBurst ? contact.Spinner->GetSpeedBurstMultiplier() : 1) / period;
    }
    if (!includeSpeedBurst) chain.TicksPerSecond = ticks;
    return ticks;
}

float SpawnerProductionCalculator::CalculateChainedGearScore(GearChain& chain) {
    std::vector<GearScoreModule*> scores;
    for (const auto& each : chain.Gears) {
        const GearController& gear = *each;
        // Frozen gears and gears that cannot rotate leave the score untouched.
        if (!gear.LockModule().IsFrozen() && gear.LockModule().CanRotate())
            scores.push_back(&gear.ScoreModule());
    }
    return SumUp(std::move(scores));
}

float SpawnerProductionCalculator::SumUp(std::vector<GearScoreModule*> scores) {
    // Each score changes the running value, so order matters: from 1, adding 2 and then doubling
    // gives 6, the other way round 4. The stable sort keeps chain order among equal priorities.
    std::ranges::stable_sort(scores, std::greater(), &GearScoreModule::CalculationPrioirtyHigherFirst);
    float value = 1;
    for (GearScoreModule* score : scores) value = score->GetScoreValue(value);
    return value;
}

float SpawnerProductionCalculator::CalculateRawOutput(GearChain& chain, const Config& config) {
    if (chain.RawOutput) return *chain.RawOutput;
    const float score = CalculateChainedGearScore(chain);
    float sum = 0;
    for (const SpinnerContact& contact : chain.Contacts) sum += CalculateOutput(contact, score, config);
    // Stored without the external multiplier, which CalculateOldPath applies afterwards.
    return *(chain.RawOutput = std::max(sum, 0.0f));
}

float SpawnerProductionCalculator::CalculateOutput(const SpinnerContact& contact, float score,
                                                   const Config& config) {
    // Turns per second times score, reduced by the slowdown: 180 degrees per second with a score
    // of 6 and a fraction of 0.55 give 0.5 * 6 * 0.55 = 1.65.
    return CalculateSlowdownFraction(*contact.Spinner, contact.SpinnerContacts, config) *
           (contact.Spinner->RotationSpeedPerSecond() / 360 * score);
}

float SpawnerProductionCalculator::CalculateSlowdownFraction(const GearSpinnerController& spinner,
                                                             int spinnerPegCount, const Config& config) {
    if (!config.Enable) {
        // At a speed of 180 and an acceleration of 120, two contacts leave 180 / 240 = 0.75. From
        // four contacts on, the cap of 3.5 stops the slowdown from growing.
        const float contacts = std::min(static_cast<float>(spinnerPegCount), 3.5f);
        return Clamp01(spinner.RotationSpeedPerSecond() / (contacts * spinner.AccelerationPerSecond()));
    }
    // The last entry is used for more gears, too.
    const auto& times = config.TimeInSlowdowns;
    if (times.empty()) return 1;
    // Counts below one use the first entry, so the index cannot go below zero.
    return times[std::min(static_cast<std::size_t>(std::max(spinnerPegCount, 1)), times.size()) - 1];
}

}  // namespace ombrik
