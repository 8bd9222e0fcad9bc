/*
 * Prepares summons and prices for a lesson, and leads the player through the page of banners and
 * the cards he gets. Rewards are handed either to the open summon page, which shows them, or to
 * SummonManager, which uses them for the next draw. Prices are switched to free and back through a
 * list shared by the steps, which remembers the original transaction of each button. Screens and
 * popups can close while a routine waits, so references are tested again after such waits, and a
 * missing one mostly ends the step early.
 */
#include "tutorial/steps/SummonSteps.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/reveal/BannerNavigationBar.h"
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/summon/SummonManager.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/prices/Transactions.h"
#include "persistence/local/SaveGameService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// One entry of the reward lists below. The steps skip entries that have no item.
struct ItemQuantity {
    DESCRIBED_RECORD(ItemQuantity)
    Ref<ItemSO> Item;
    int Amount = 0;
};
DESCRIBE(ItemQuantity, Item, Amount)

namespace {

// Null if the page isn't open, and also if the page has no current screen, so callers have to test
// the result.
Ref<SummonScreen> CurrentSummonScreen() {
    const auto page = GetMainMenuSubScreen<GachaScreen>();
    return page ? page->CurrentScreen() : nullptr;
}

}  // namespace

// Results of the next summons

// Grants rewards at once, and makes the next summon on the open page show them.
class SetNextSummonRewards : public AnInstantStep {
    DESCRIBED_CLASS(SetNextSummonRewards, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        // Claiming happens inside this check, so without an open page nothing is granted that
        // couldn't be shown.
        if (const auto page = CurrentSummonScreen()) {
            std::vector<RewardData> granted;
            for (const auto& [item, amount] : _rewards) {
                if (!item) continue;
                const auto rewards =
                    GetItemService()->Reward().Claim(item, amount, TransactionLocation::Summon);
                // One entry can yield several rewards, so they are joined into a single flat list
                // for the page.
                granted.insert(granted.end(), rewards.begin(), rewards.end());
            }
            page->SetOverrideRewards(std::move(granted));
        }
    }

private:
    std::vector<ItemQuantity> _rewards;
};
DESCRIBE(SetNextSummonRewards, _rewards)

// Opens the page of summons, and makes the next one show these gears without granting them.
class SetOverrideRewardsInSummon : public ATutorialStep {
    DESCRIBED_CLASS(SetOverrideRewardsInSummon, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        GetMainMenuScreen()->SimulateClickOnTab(TabId::Gacha, true);
        system->UI()->BlockLobby();
        // The tab was only just clicked, so the page gets a frame to open before it is looked up.
        co_await wait::NextFrame();
        const auto page = CurrentSummonScreen();
        // Rewards that are already waiting on the page are kept, so running the step again doesn't
        // replace them.
        if (!page || page->HasOverrideRewards()) co_return;
        std::vector<RewardData> shown;
        for (const auto& [item, amount] : _rewards) {
            if (!item) continue;
            const auto gears = GetGearService()->ClaimWithoutAdd(item, amount, item->Rarity);
            shown.insert(shown.end(), gears.begin(), gears.end());
        }
        page->SetOverrideRewards(std::move(shown));
        co_await wait::NextFrame();
    }

private:
    std::vector<ItemQuantity> _rewards;
};
DESCRIBE(SetOverrideRewardsInSummon, _rewards)

// The next summon gives these rewards, and draws only the rest at random.
class OverrideSummonRewards : public AnInstantStep {
    DESCRIBED_CLASS(OverrideSummonRewards, ATutorialStep)

public:
    // Goes to the manager instead of the page, so it works whether or not the page is open.
    void Do(TutorialSystem&) override { SummonManager::Instance()->SetNextSummonOverride(Rewards); }

    std::vector<RewardAmountPair> Rewards;
};
DESCRIBE(OverrideSummonRewards, Rewards)

// Excludes gears from all summons until they are removed from the list.
class AddGearsToSummonBlacklist : public AnInstantStep {
    DESCRIBED_CLASS(AddGearsToSummonBlacklist, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        auto& blacklist = GetSaveGameService()->LocalTransientSave.SummonBlacklistedGears;
        for (const ItemNames gear : _gearsToBlacklist) {
            // Keeps the list free of duplicates. If it holds A and the step names A and B, only B
            // is added.
            if (std::ranges::find(blacklist, gear) != blacklist.end()) continue;
            blacklist.push_back(gear);
            // Saved only after a real change; a step whose gears are all listed already writes
            // nothing.
            GetSaveGameService()->SaveLocalData();
        }
    }

private:
    std::vector<ItemNames> _gearsToBlacklist;
};
DESCRIBE(AddGearsToSummonBlacklist, _gearsToBlacklist)

class RemoveGearsFromSummonBlacklist : public AnInstantStep {
    DESCRIBED_CLASS(RemoveGearsFromSummonBlacklist, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        auto& blacklist = GetSaveGameService()->LocalTransientSave.SummonBlacklistedGears;
        for (const ItemNames gear : _gearsToRemoveFromBlacklist) {
            // std::erase removes every copy of the gear and returns how many there were, so the
            // data is saved only if something was removed.
            if (std::erase(blacklist, gear) > 0) GetSaveGameService()->SaveLocalData();
        }
    }

private:
    std::vector<ItemNames> _gearsToRemoveFromBlacklist;
};
DESCRIBE(RemoveGearsFromSummonBlacklist, _gearsToRemoveFromBlacklist)

// Adds rewards that the player gets when he returns to the lobby.
class AddPendingRewards : public AnInstantStep {
    DESCRIBED_CLASS(AddPendingRewards, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        for (const auto& [item, amount] : _rewards) {
            // Only queues the reward, whereas SetNextSummonRewards claims it on the spot.
            if (item) GetItemService()->Reward().AddPending(item, amount, _transactionLocation);
        }
    }

private:
    std::vector<ItemQuantity> _rewards;
    TransactionLocation _transactionLocation = TransactionLocation::LevelWinningRewards;
};
DESCRIBE(AddPendingRewards, _rewards, _transactionLocation)

// Prices

DESCRIBE(SetPurchaseButtonFree, _targetID, _setFree)

namespace {

// A button that is free now, and its original transaction. Kept after the lesson, since another lesson may
// restore the price.
struct PurchaseData {
    // Becomes empty when the button is destroyed; Find then drops the entry.
    Ref<PurchaseButton> Button;
    std::shared_ptr<ITransaction> Transaction;
    // Kept beside the transaction because Initialize needs both when the price is restored.
    OnComplete OriginalOnComplete;
};
std::vector<PurchaseData> purchasesData;
// The list belongs to the file and not to a step, so it needs this hook to be emptied as a whole.
// The steps only take out single entries.
const ResetHook forgetPurchases([] { purchasesData.clear(); });

// Drops entries of destroyed buttons before searching. This can move the others, so an iterator
// from an earlier call must not be used after the next one.
std::vector<PurchaseData>::iterator Find(const Ref<PurchaseButton>& button) {
    std::erase_if(purchasesData, [](const PurchaseData& data) { return !data.Button; });
    return std::ranges::find(purchasesData, button, &PurchaseData::Button);
}

// Accepts price updates again before the button gets its transaction. A button that shall stay
// free must therefore be told to ignore them after this call, not before.
void Bind(PurchaseButton& button, std::shared_ptr<ITransaction> transaction, OnComplete onComplete) {
    button.SetIgnorePriceUpdates(false);
    button.Initialize(std::move(transaction), std::move(onComplete));
}

void MakeFree(const Ref<PurchaseButton>& button, const std::string& id) {
    // A second call would otherwise store the free transaction as the original one, and the real
    // price would be lost.
    if (Find(button) != purchasesData.end()) return;
    const OnComplete onComplete = button->GetCurrentOnComplete();
    // Without both parts the price couldn't be restored later, so the button is left as it is.
    if (!button->Transaction() || !onComplete) {
        return Log::Warning("Could not get original transaction from button '" + id +
                            "'. Button may not be properly initialized.");
    }
    // Stored before Bind replaces the transaction on the button.
    purchasesData.push_back({button, button->Transaction(), onComplete});
    Bind(*button, std::make_shared<FreeTransaction>(), onComplete);
    // Has to follow Bind, which switches this off. It keeps a price update from replacing the free
    // transaction.
    button->SetIgnorePriceUpdates(true);
}

// Restores the price. False if the button wasn't free.
bool Restore(const Ref<PurchaseButton>& button) {
    const auto found = Find(button);
    if (found == purchasesData.end()) return false;
    // Copied because erasing the entry invalidates `found`, while its data is still needed for
    // Bind.
    const PurchaseData data = *found;
    purchasesData.erase(found);
    Bind(*button, data.Transaction, data.OriginalOnComplete);
    return true;
}

}  // namespace

Routine SetPurchaseButtonFree::Execute(Ref<TutorialSystem>) {
    const auto button = TutorialTargetRegistry::Instance()->GetTarget<PurchaseButton>(_targetID);
    if (!button) {
        Log::Warning("PurchaseButton with ID '" + _targetID + "' not found.");
        co_return;
    }
    // The button may be registered but still hidden. The wait also ends if it is destroyed, which
    // the check below then catches.
    co_await wait::Until([button] { return !button || button->Owner()->IsActiveInHierarchy(); });
    // Gives the button the rest of the frame in which it appeared before its transaction is read.
    co_await wait::EndOfFrame();
    if (!button) co_return;
    if (_setFree)
        MakeFree(button, _targetID);
    else if (!Restore(button))
        Log::Warning("Trying to restore '" + _targetID + "' but it has never been set free.");
    co_await wait::NextFrame();
}

// Undoes only steps that set a button free. If another step has restored the price already,
// Restore finds no entry and changes nothing, so no warning is needed.
void SetPurchaseButtonFree::CleanUp(TutorialSystem&) {
    // The registry itself is tested here, unlike in Execute, as it may be gone by the time of the
    // cleanup.
    const auto registry = TutorialTargetRegistry::Instance();
    const auto button = registry ? registry->GetTarget<PurchaseButton>(_targetID) : nullptr;
    if (_setFree && button) Restore(button);
}

// The page with the banners

class OpenSummonScreen : public ATutorialStep {
    DESCRIBED_CLASS(OpenSummonScreen, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        while (!GetMainMenuSubScreen<GachaScreen>()) co_await wait::EndOfFrame();
        // Nothing is awaited between the last test of the loop and this line, so the page is still
        // there and needs no further check.
        GetMainMenuSubScreen<GachaScreen>()->OpenBanner(_gachaScreen);
        co_await wait::NextFrame();
    }

private:
    Ref<BannerSO> _gachaScreen;
};
DESCRIBE(OpenSummonScreen, _gachaScreen)

// Sets how many banners the bar shows side by side.
class SetPortalButtonsAmount : public AnInstantStep {
    DESCRIBED_CLASS(SetPortalButtonsAmount, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        // The amount is set on the bar of the open page; without a page the step has no effect.
        if (const auto page = GetMainMenuSubScreen<GachaScreen>())
            page->BannerNavigationBar()->SetDesiredButtonAmount(_amount);
    }

private:
    int _amount = 0;
};
DESCRIBE(SetPortalButtonsAmount, _amount)

class ResetPortalButtonsAmount : public AnInstantStep {
    DESCRIBED_CLASS(ResetPortalButtonsAmount, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        if (const auto page = GetMainMenuSubScreen<GachaScreen>())
            page->BannerNavigationBar()->ResetDesiredButtonAmount();
    }
};
DESCRIBE(ResetPortalButtonsAmount)

DESCRIBED_ENUM(Direction, Left, Right)

// Waits until the player has gone to the next banner with an arrow. The finger points at the banner.
class WaitForSummonBannerButton : public APointingStep {
    DESCRIBED_CLASS(WaitForSummonBannerButton, APointingStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto findBar = [] {
            const auto page = GetMainMenuSubScreen<GachaScreen>();
            return page ? page->BannerNavigationBar() : nullptr;
        };
        // The lesson stays here for as long as the page or its bar is missing.
        co_await wait::Until([findBar] { return bool(findBar()); });
        const auto bar = findBar();
        if (_showFinger) {
            // A negative index counts as the first banner.
            const int index = std::max(_bannerButtonIndex, 0);
            // The bar may exist before its buttons do. If it disappears meanwhile, the wait ends
            // and the step gives up.
            co_await wait::Until([bar, index] { return !bar || bar->GetBannerButtonAtIndex(index); });
            if (!bar) co_return;
            system->UI()->ShowFinger(Look(), bar->GetBannerButtonAtIndex(index)->Owner());
        }
        // The press is awaited on the arrow, while the finger stays on the banner. That is why no
        // finger is passed here.
        co_await PointAndWait(system, _direction == Direction::Left ? bar->LeftButton() : bar->RightButton(),
                              std::nullopt);
        // The finger was shown by this step and not by PointAndWait, so it is hidden here as well.
        system->UI()->HideFinger();
    }

private:
    int _bannerButtonIndex = 0;
    FTUE::Direction _direction{};
    bool _showFinger = true;
};
DESCRIBE(WaitForSummonBannerButton, _bannerButtonIndex, _direction, _showFinger)

// Opens the popup that explains what happens to gears that the player already has.
class OpenAndWaitForDuplicatePopup : public ATutorialStep {
    DESCRIBED_CLASS(OpenAndWaitForDuplicatePopup, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto popup = Popup::New<DuplicateInfoPopup>().Build();
        if (!popup) co_return;
        co_await PointAndWait(system, popup->CloseButton(), std::nullopt);
        // The press on the button only starts the closing. The next step shouldn't begin while the
        // popup still covers the screen.
        co_await wait::Until([popup] { return !popup || !popup->IsOpen(); });
    }
};
DESCRIBE(OpenAndWaitForDuplicatePopup)

// Highlighting cards

// Base of steps that darken everything except for some cards.
class AHighlightStep : public ATutorialStep {
    DESCRIBED_CLASS(AHighlightStep, ATutorialStep)

protected:
    // A positive `_overrideAlpha` takes precedence, and `_withBackground` is then ignored. With
    // the default of -1, and also with 0, the flag decides.
    void Highlight(TutorialSystem& system, const std::vector<Ref<SceneObject>>& cards) const {
        if (_overrideAlpha > 0)
            system.UI()->Highlight(cards, _overrideAlpha);
        else
            system.UI()->Highlight(cards, _withBackground);
    }
    bool IsListed(ItemNames item) const {
        return std::ranges::find(_itemNamesToHighlight, item) != _itemNamesToHighlight.end();
    }

    std::vector<ItemNames> _itemNamesToHighlight;
    bool _withBackground = true;
    float _overrideAlpha = -1;  // opacity of the dark screen
    float _waitBeforeHighlight = 0.5f;
};
DESCRIBE(AHighlightStep, _itemNamesToHighlight, _withBackground, _overrideAlpha, _waitBeforeHighlight)

// Highlights cards of the last summon.
class HighlightSummonedCards : public AHighlightStep {
    DESCRIBED_CLASS(HighlightSummonedCards, AHighlightStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto popup = Popup::TryGetActive<SummonAnimationPopup>();
        if (popup) {
            co_await wait::Seconds(_waitBeforeHighlight);
            // The popup can be open before its cards exist, so the step waits for the first of
            // them, or for the popup to close.
            co_await wait::Until([popup] { return !popup || !popup->SummonViews().empty(); });
        }
        // Tested separately and not as an else, because this covers both a popup that was never
        // open and one that closed during the waits above.
        if (!popup) {
            Log::Warning("SummonAnimationPopup not found. Make sure the popup is open.");
            co_return;
        }
        std::vector<Ref<SceneObject>> cards;
        for (const auto& card : popup->SummonViews()) {
            const auto& item = card->SummonItemView()->ItemSO();
            if (item && IsListed(item->Id)) cards.push_back(card->Owner());
        }
        // An empty highlight would darken the screen without showing a card, so the step ends with
        // a warning instead.
        if (cards.empty()) {
            Log::Warning("No summoned cards found matching the specified ItemNames.");
            co_return;
        }
        Highlight(*system, cards);
        co_await wait::NextFrame();
    }
};
DESCRIBE(HighlightSummonedCards)

// Highlights cards of the deck screen.
class HighlightInventoryGears : public AHighlightStep {
    DESCRIBED_CLASS(HighlightInventoryGears, AHighlightStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await wait::Until([] { return bool(GetMainMenuScreen()); });
        const auto deck = FindDeckScreen();
        if (!deck) {
            Log::Warning("DeckScreen not found. Make sure you are on the deck screen.");
            co_return;
        }
        co_await wait::Seconds(_waitBeforeHighlight);
        // Waits until the list has cards; a deck screen that closes meanwhile ends the wait too.
        co_await wait::Until([deck] { return !deck || !deck->GetViews().empty(); });
        if (!deck) co_return;
        std::vector<Ref<SceneObject>> cards;
        for (const auto& card : deck->GetViews()) {
            // The visibility check applies to cards in the scrolling list only. Equipped gears in
            // the slots are added below without it.
            if (IsWanted(card) && (!_onlyHighlightVisibleGears || IsVisible(*card, *deck->ScrollRect())))
                cards.push_back(card->Owner());
        }
        for (const auto& slot : deck->Slots()) {
            // The test for an empty slot comes first, so the view is looked at only where there is
            // a gear.
            if (_includeEquippedGears && !slot->IsEmpty() && IsWanted(slot->View))
                cards.push_back(slot->View->Owner());
        }
        if (cards.empty()) {
            Log::Warning("No gears found matching the specified ItemNames that are visible in the viewport.");
            co_return;
        }
        Highlight(*system, cards);
        co_await wait::NextFrame();
    }

private:
    bool IsWanted(const Ref<GearView>& card) const {
        // A hidden card never counts, even if its kind is listed and the check for the margins is
        // switched off.
        return card && card->Owner()->IsActiveInHierarchy() && IsListed(card->GearName());
    }
    // Whether the middle of the card lies between the margins of the view.
    bool IsVisible(const GearView& card, const ScrollRect& view) const {
        // For a view from 0 to 1000 with the default margins, the middle has to lie between 150
        // and 800: 0.15 of the height is cut off at the bottom and 0.2 at the top.
        const Rect area = view.Viewport()->WorldRect();
        const float middle = RectTransform::Of(*card.Owner())->WorldRect().Center().Y;
        return middle >= area.Y + _viewportBottomMargin * area.Height &&
               middle <= area.Max().Y - _viewportTopMargin * area.Height;
    }

    bool _includeEquippedGears = false;
    bool _onlyHighlightVisibleGears = true;
    float _viewportTopMargin = 0.2f, _viewportBottomMargin = 0.15f;  // parts of its height
};
DESCRIBE(HighlightInventoryGears, _includeEquippedGears, _onlyHighlightVisibleGears, _viewportTopMargin,
         _viewportBottomMargin)

}  // namespace ombrik::FTUE
