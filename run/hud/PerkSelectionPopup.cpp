/*
 * Deals a row of perk wheels into the container, hands the chosen perk to the perk service and
 * closes. Initialize either repeats the last deal or draws a new one through Reroll; both ways end
 * in Deal, which replaces the views of the deal before. The reroll button pays through a
 * transaction that waits until the views show their cards, and a successful payment deals again.
 */
#include "run/hud/PerkSelectionPopup.h"

#include <algorithm>

#include "actions/perks/PerkRandomWheelView.h"
#include "actions/perks/PerkService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/sound/AudioSource.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(PerkSelectionPopup, _perkSelectionPrefab, _perkSelectionPremiumPrefab, _rerollButton, _container,
         _perksCount, _topCurrencySection, _taken)

namespace {

// Takes nothing as long as the reels turn: a second tap would pay for perks that nobody has seen.
class RerollPrice : public CurrencyTransaction {
public:
    RerollPrice(int gems, std::function<bool()> areSeen)
        : CurrencyTransaction(GetItemService()->Get<CurrencySO>(ItemNames::Diamonds), gems),
          _areSeen(std::move(areSeen)) {}

    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override {
        // While the reels turn, the base transaction isn't run and onComplete isn't called: the
        // tap is dropped, not reported as a failed payment.
        if (_areSeen()) CurrencyTransaction::ExecuteTransaction(std::move(onComplete), location);
    }

private:
    std::function<bool()> _areSeen;
};

}  // namespace

void PerkSelectionPopup::Initialize(PerkService& perkService, bool isRepeated) {
    constexpr int gemsForAReroll = 15;
    _perkService = &perkService;
    _topCurrencySection->SetActive(true);  // another deal costs gems
    if (isRepeated)
        Deal(perkService.LastFromDropPool(_perksCount));
    else
        Reroll();
    // The check reads the list of views at the moment of the tap, so it also holds for later
    // deals.
    _rerollButton->Initialize(
        std::make_shared<RerollPrice>(
            gemsForAReroll,
            [this] { return std::ranges::all_of(_perksSelectionViews, &PerkRandomWheelView::ShowsCard); }),
        [this](bool paid) {
            if (!paid) return;
            // Deals before raising the event, so listeners of RerollPaid find the new views in
            // place.
            Reroll();
            RerollPaid.Raise();
        },
        TransactionLocation::PerkReroll);
}

// The tower's event may end meanwhile, as on a phone that sleeps. Then nothing is sold that counts no more.
void PerkSelectionPopup::Update() {
    // A mode without a perk module leaves the button as it is.
    const auto perks = CurrentMode()->TryGetModuleOfType<IPerkModeModule>();
    if (perks && !perks->Enable()) _rerollButton->Owner()->SetActive(false);
}

void PerkSelectionPopup::Reroll() { Deal(_perkService->GetPerksFromDropPool(_perksCount)); }

void PerkSelectionPopup::Deal(const PerkService::PerkList& perks) {
    // The index given to each view below is the size of this list, so three perks get 0, 1 and 2
    // only if the former views are gone first.
    Discard(_perksSelectionViews);
    for (const auto& perk : perks) {
        const bool isPremium = _perkService->IsInPerkList(PerkSetId::PremiumPerk, *perk);
        const auto view =
            Instantiate(isPremium ? _perkSelectionPremiumPrefab : _perkSelectionPrefab, _container);
        view->Initialize(
            perk, _perkService->DropPool(),
            [this, perk](const std::shared_ptr<IPerk>&, PerkSelectionView&) {
                // Keeps one deal from giving two perks: once the popup is no longer open, a late
                // tap on another view ends here.
                if (!IsOpen() || !_perkService) return;
                _perkService->AddPerk(perk, true);
                // Detached from the popup so that closing doesn't cut the sound off; the delayed
                // Destroy then removes the object.
                _taken->Owner()->SetParent(nullptr);
                _taken->Play();
                Destroy(_taken->Owner(), 3);
                PerkSelected.Raise();
                Close();
            },
            static_cast<int>(_perksSelectionViews.size()));
        _perksSelectionViews.push_back(view);
    }
}

}  // namespace ombrik
