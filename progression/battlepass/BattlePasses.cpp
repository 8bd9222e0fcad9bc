/*
 * Builds the season's pass and the tower's pass and opens their popups. Both go through the same
 * two templates, one for the upsell and one for the hub, and differ in the popup type they pass.
 * The season's pass also reports each unlocked tier through one static event, together with its
 * season's id.
 */
#include "progression/battlepass/BattlePasses.h"

#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/battlepass/views/BattlePassRewardPopup.h"

namespace ombrik {

DESCRIBE(MainBattlePass)
DESCRIBE(TowerModeBattlePass)

namespace {

// The popup is filled in a callback once it opens, so the callback owns the rewards and the retry
// action instead of referring to the caller's arguments.
template <class T>
void OpenUpsell(ABattlePass* pass, ClaimedRewards free, ClaimedRewards premium,
                ABattlePass::ClaimAction retryClaim) {
    Popup::New<T>().OnOpen([pass = Ref(pass), free = std::move(free), premium = std::move(premium),
                            retryClaim = std::move(retryClaim)](T& popup) {
        popup.Initialize(pass, free, premium, retryClaim);
    });
}

// Unlike the upsell, this one is built and filled at once, because the caller gets it back. The
// result is empty if none could be built.
template <class T>
Ref<BattlePassPopup> OpenHub(ABattlePass* pass) {
    const Ref<T> popup = Popup::New<T>({}, false).Build();
    if (popup) popup->Initialize(pass);
    return popup;
}

Announcement<bool, int, std::string> tierUnlocked;
const ResetHook reset([] { tierUnlocked = {}; });

}  // namespace

// The season

Event<bool, int, std::string>& MainBattlePass::TierUnlocked() { return tierUnlocked; }

// Creates the provider first and delegates, so that the base and _progress can share one object.
MainBattlePass::MainBattlePass(const std::shared_ptr<MainBattlePassSave>& save, BattlePassConfig config,
                               const std::function<void()>& saveAction, std::string seasonId)
    : MainBattlePass(save, std::move(config), saveAction, std::move(seasonId),
                     std::make_shared<MainBattlePassProgressProvider>(save, saveAction)) {}

// The save must not be null, as its Inner is addressed here. The base gets a pointer to Inner that
// keeps the whole save alive. It also gets a copy of progress before the member takes the
// original, since bases are initialized before members.
MainBattlePass::MainBattlePass(const std::shared_ptr<MainBattlePassSave>& save, BattlePassConfig config,
                               const std::function<void()>& saveAction, std::string seasonId,
                               std::shared_ptr<MainBattlePassProgressProvider> progress)
    : ABattlePass({save, &save->Inner}, std::move(config), saveAction, progress),
      _seasonId(std::move(seasonId)),
      _progress(std::move(progress)) {
    // Called here and not in the base's constructor: by now the members are set and virtual calls
    // reach this class's overrides.
    Start();
}

// Tracks of a type other than IAP are reported as not paid.
void MainBattlePass::OnTierUnlocked(const TrackData& track, int tier) {
    tierUnlocked.Raise(track.Type == TrackData::IAP, tier, _seasonId);
}

void MainBattlePass::OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                            ClaimAction retryClaim) {
    OpenUpsell<MainBattlePassPopup>(this, free, premium, std::move(retryClaim));
}

Ref<BattlePassPopup> MainBattlePass::OpenHubPopup() { return OpenHub<MainBattlePassHubPopup>(this); }

// The tower

TowerModeBattlePass::TowerModeBattlePass(const std::shared_ptr<TowerBattlePassSave>& save,
                                         BattlePassConfig config, std::function<void()> saveAction,
                                         std::shared_ptr<IBattlePassProgressProvider> progress)
    : ABattlePass({save, &save->Inner}, std::move(config), std::move(saveAction), std::move(progress)),
      _towerSave(save) {
    // OnProgressBeenChanged writes through _towerSave, so that member has to be set before the
    // pass starts.
    Start();
}

void TowerModeBattlePass::OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                                 ClaimAction retryClaim) {
    OpenUpsell<TowerChestRewardPopup>(this, free, premium, std::move(retryClaim));
}

Ref<BattlePassPopup> TowerModeBattlePass::OpenHubPopup() { return OpenHub<TowerBattlePassHubPopup>(this); }

}  // namespace ombrik
