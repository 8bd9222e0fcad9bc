/*
 * Checks the summons of each banner in a new game: CheckPity tests when the extra becomes ready,
 * then Compare sets the drawn shares against the shown percentages. Draw keeps the counts that
 * Compare reads, so the pulls made by CheckPity are part of the comparison. Faults are added up
 * over the banners, and a single one makes the exit code 1.
 */
#include "playtest/players/Pulls.h"

#include <fmt/format.h>

#include <cmath>
#include <map>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/names/ItemNames.h"
#include "items/gears/GearService.h"
#include "platform/data/Enumeration.h"
#include "playtest/Processes.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

class Pulls {
public:
    explicit Pulls(BannerSO& banner) : _banner(banner) {}

    void Draw(int amount) {
        const auto gears = GetGearService();
        std::vector<std::shared_ptr<Gear>> notNeeded;
        for (const RewardData& reward : SummonManager::Instance()->Summon(_banner, amount).Rewards) {
            ++_drawn[reward.Item->Id()];
            ++_count;
            const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
            // A negative index means that the gear isn't in the deck. Such gears are removed after
            // the loop, so that many pulls don't fill the collection.
            if (gear && gears->Deckbuilding().FindEquipedIndex(gear) < 0) notNeeded.push_back(gear);
        }
        gears->Remove(notNeeded);
    }

    // Both print the faults that they find, and return their number.
    int CheckPity() {
        int faults = 0;
        for (const auto& feature : _banner.Features()) {
            const int missing = feature->GetTargetAmount() - feature->GetSummonsAmount();
            int needed = 0;
            for (; !feature->IsCompleted(); ++needed) Draw(1);
            // Three pulls beyond the goal, made before the reward is claimed, must still count for
            // the next one. With a goal of 50 and 20 summons so far, needed has to be 30 and rest
            // 3.
            Draw(3);
            feature->ClaimReward();
            const int rest = feature->GetSummonsAmount();
            fmt::print("{}: the extra is ready after {} summons, and {} count for the next\n", _banner.ID,
                       needed, rest);
            faults += needed != missing || rest != 3;
        }
        return faults;
    }
    int Compare() {
        int faults = 0;
        double sum = 0;
        for (const SummonCategory& category : _banner.GetDropCategories()) {
            int drawn = 0;
            for (const auto& drop : category.Drops) {
                drawn += _drawn[drop->Item->Id];
                faults += Print(fmt::format("  {}", NameOf(drop->Item->Id)),
                                category.GetPercentageForDrop(*drop), _drawn[drop->Item->Id]);
            }
            faults += Print(category.Rarity->LocalizedName(), category.Percentage, drawn);
            sum += category.Percentage;
        }
        fmt::print("{}: {:.3f} % in all\n", _banner.ID, sum);
        return faults + (std::abs(sum - 100) > 0.001);
    }

private:
    // Returns whether the difference can't be chance: it is more than four standard deviations.
    bool Print(const std::string& name, double percentage, int drawn) const {
        if (percentage <= 0 && drawn == 0) return false;
        const double share = percentage / 100, expected = share * _count;
        // With 10 % and 1000 pulls, 100 are expected and four deviations are about 37.9: 63 drawn
        // pass, 62 don't. The tiny addition absorbs rounding when the deviation is 0, as at 100 %.
        const bool isOff = std::abs(drawn - expected) > 4 * std::sqrt(expected * (1 - share)) + 1e-6;
        fmt::print("{:<28} {:>9.4f} % shown {:>9.4f} % drawn{}\n", name, percentage, 100.0 * drawn / _count,
                   isOff ? "  WRONG" : "");
        return isOff;
    }

    BannerSO& _banner;
    std::map<ItemNames, int> _drawn;
    int _count = 0;
};

}  // namespace

int PlayPulls(const PlaytestOptions& options) {
    const TemporaryFolder home;
    const auto pull = [&] {
        const PlayedGame game(home / "new", options.Seed, options.ForGame());
        int faults = 0;
        for (const auto& banner : SummonManager::Instance()->GetAllBanners()) {
            Pulls pulls(*banner);
            faults += pulls.CheckPity();
            constexpr int atOnce = 100;
            for (int left = options.Pulls; left > 0; left -= atOnce) pulls.Draw(std::min(left, atOnce));
            faults += pulls.Compare();
        }
        // The exception is what makes RunInProcess report a failure, and so leads to the exit code
        // 1.
        if (faults > 0) throw Error(fmt::format("{} faults", faults));
    };
    return RunInProcess(pull) ? 0 : 1;
}

}  // namespace ombrik
