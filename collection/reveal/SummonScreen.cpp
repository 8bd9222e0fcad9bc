/*
 * Runs a banner's page from its prices to the revealed cards. Initialize ties the page to a
 * banner, and BindButtons gives both summon buttons their current price, again whenever tokens,
 * timed offers or claimed features may have changed it. A paid price leads to the static Summon,
 * which obtains the rewards even when the page is gone; PlayVisuals and ShowReveal then keep the
 * controls hidden until the last reveal closes. _lastWasForGems carries the kind of the latest
 * payment over to the next binding.
 */
#include "collection/reveal/SummonScreen.h"

#include "battlefield/units/UnitFigure.h"
#include "collection/reveal/BannerFeatureViews.h"
#include "collection/reveal/DropRatesPopup.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/summon/SummonManager.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/FirstTimeExperience.h"
#include "common/localization/Localization.h"
#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/PopupBuilder.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(SummonScreen, _bannerNameText, _bannerDescriptionText, (_freeSummonTimer, Optional), _uiElementGroup,
         _summonX1Button, _summonX10Button, _rvSummonButton, _infosButton, _x1SummonWarning,
         _x10SummonWarning, _linkedFeatureViews, _winnable, _bannerColored, _portal, _particleImages,
         _portalChargeSource, _portalOpenSource, _portalSpawnPoint)

void SummonScreen::OnCreated() {
    _infosButton->Clicked.Add([this] { DropRatesPopup::Show(_banner); });
}

void SummonScreen::Initialize(const Ref<BannerSO>& banner) {
    _banner = banner;
    // A fresh banner starts as if gems had been spent last, so that BindButton asks no question
    // before the first purchase.
    _lastWasForGems = true;
    // Ends the subscriptions to the former banner, whose events would otherwise go on rebinding
    // this page.
    _connections.clear();
    _bannerNameText->SetText(banner->GetLocalizedName());
    _bannerDescriptionText->SetText(banner->GetDescription());
    BindButtons();
    BindFeatures();
    ShowWinnable();
    // While this test is active, the tenfold summon appears only after the summon tutorial;
    // otherwise its visibility is left alone.
    if (GetRemoteConfiguration<ABTestingFTUE>()->Activate)
        _summonX10Button->Owner()->SetActive(TutorialHelpers::IsTutorialCompleted(TutorialId::Summon));
    if (banner->Token()) {
        _connections.emplace_back(banner->Token()->onAmountChanged().Add([this](double change) {
            if (change > 0) BindButtons();  // the store may deliver tokens late
        }));
    }
    if (const auto timed = banner->GetFirstX1TimedFeature()) {
        _timedPrice = timed->PurchasableChecker();
        // Only the change to payable matters here. The opposite one is caught by the subscription
        // that BindButton makes on the button.
        _connections.emplace_back(_timedPrice->Register([this](bool isPurchasable) {
            if (isPurchasable) BindButtons();
        }));
    }
    _rvSummonButton->Initialize(
        std::make_shared<AdTransaction>(banner->ID + ":RV"),
        [self = Ref(this), banner](bool watched) {
            // Without a watched video nothing is counted and nothing summoned. The captured banner
            // is used rather than _banner, because the page may show another one, or be gone, when
            // the video ends.
            if (!watched) return;
            banner->TimeLimitedRV().RVTaken();
            Summon(self, banner, 1, "RVSummon", false);
        },
        TransactionLocation::RVSummon);
}

void SummonScreen::OnClose() {
    _connections.clear();
    _timedPrice = nullptr;
}

// Prices

void SummonScreen::BindButtons() {
    // A summon that is being shown may end while the account is replaced.
    if (!_banner || NakamaManager::ReloadingGame()) return;
    BindButton(*_summonX1Button, SummonType::X1);
    BindButton(*_summonX10Button, SummonType::X10);
    RefreshTimes();
    // A warning needs a finished tutorial and a price that can be paid now, either without a
    // currency or in the banner's own token. A price in another currency gives none, even if the
    // player could pay it.
    const auto warns = [this](SummonType type) {
        const auto first = _banner->GetFirstPurchasableTransaction(type);
        const auto price = Unwrap<CurrencyTransaction>(first);
        return TutorialHelpers::AreTutorialsCompleted(TutorialId::Summon) &&
               first->PurchasableChecker()->IsPurchasable() &&  // minors see tokens also when they have none
               (!price || price->Currency() == _banner->Token());
    };
    _x1SummonWarning->SetActive(warns(SummonType::X1));
    _x10SummonWarning->SetActive(warns(SummonType::X10));
}

// Offers the first price that can be paid, and changes to another one when that is no longer so.
void SummonScreen::BindButton(PurchaseButton& button, SummonType type) {
    const auto price = _banner->GetFirstPurchasableTransaction(type);
    // There is one slot for each summon type, so a repeat button bound from a reveal takes the
    // place of the page's own button as the one that is watched.
    auto& change = type == SummonType::X1 ? _x1Change : _x10Change;
    // The old subscription ends before the button takes its new price, or a change raised
    // meanwhile could lead to yet another rebinding.
    change = {};
    button.Initialize(
        price,
        [self = Ref(this), banner = _banner, type, isForGems = BannerSO::IsGemTransaction(price)](bool paid) {
            // Summon has to come before BindButtons: Placement reads the price that is still on
            // the x1 button, and the _lastWasForGems that Summon sets decides whether the rebound
            // buttons ask first.
            if (paid) {
                Summon(self, banner, type == SummonType::X1 ? 1 : 10, self ? self->Placement() : nullptr,
                       isForGems);
            }
            if (self) self->BindButtons();
        },
        _banner->TransactionLocation);
    if (!_lastWasForGems) button.AskBeforeNextPurchase();
    if (price->PurchasableChecker()->IsPurchasable()) {
        change = button.onPurchaseChanged.Add([this](bool isPurchasable) {
            // The rebinding waits for a delayed call, since BindButtons replaces the very
            // connection whose handler is running here.
            if (!isPurchasable)
                Tween::DelayedCall(0, [self = Ref(this)] {
                    if (self) self->BindButtons();
                });
        });
    }
}

void SummonScreen::BindFeatures() {
    std::vector<Ref<BannerFeatureGauge>> free = _linkedFeatureViews;
    for (const auto& feature : _banner->Features()) {
        feature->Reset();
        // Searches from the back and takes the last gauge that fits. If A, B and C all fit, the
        // first feature gets C and the second B.
        const auto fitting = std::find_if(free.rbegin(), free.rend(),
                                          [&](const auto& view) { return view->Validate(*feature); });
        if (fitting != free.rend()) {
            (*fitting)->Initialize(feature);
            // The base of a reverse iterator lies one past its element, hence the extra step: for
            // B in A, B, C it is the base of the next one that points at B. Removing the gauge
            // keeps a second feature from taking it.
            free.erase(std::next(fitting).base());
        }
        // A feature that found no gauge is listened to as well, because its claim may change the
        // prices all the same.
        _connections.emplace_back(feature->OnClaimed.Add([this] { BindButtons(); }));
    }
}

void SummonScreen::ColorPortal(Color color, float seconds) {
    for (const auto& image : _bannerColored) {
        // Only the colour is tweened. Each step reads the image's present alpha back, so images of
        // different transparency keep their own.
        Tween::Value(image->Color(), color, seconds,
                     [image](Color now) { image->SetColor(now.WithAlpha(image->Alpha())); })
            .SetRealTime()
            .BindTo(image);
    }
}

void SummonScreen::ShowWinnable() {
    for (const auto& image : _bannerColored) image->SetColor(_banner->ButtonArtworkGlowColor());
    auto categories = _banner->GetDropCategories();
    // The highest rarity comes first, so that the limited places go to the best units. The shuffle
    // below varies only the order within a category.
    std::ranges::stable_sort(categories, std::greater(),
                             [](const auto& category) { return category.Rarity->Order; });
    std::vector<Ref<ScriptableTroop>> units;
    for (SummonCategory& category : categories) {
        // A category without a chance is left out, or the page would promise units that can't be
        // drawn.
        if (category.Percentage <= 0) continue;
        MiscUtility::Shuffle(category.Drops, Random::Looks());
        for (const auto& drop : category.Drops) {
            const auto gear = drop->Item.As<ScriptableGear>();
            // Drops that aren't gears, and gears without a character, are passed over.
            if (const auto unit = gear ? gear->AssociatedCharacter() : nullptr) units.push_back(unit);
        }
    }
    // With five places and three units, places 0 to 2 show units and 3 and 4 get null. Units
    // beyond the last place are dropped.
    for (std::size_t i = 0; i < _winnable.size(); ++i)
        _winnable[i]->Show(i < units.size() ? units[i] : nullptr);
}

void SummonScreen::Update() {
    // The countdown shows whole seconds, so every 30th frame is enough: twice a second at 60
    // frames per second.
    if (Clock::FrameCount() % 30 == 0) RefreshTimes();
}

void SummonScreen::RefreshTimes() {
    _rvSummonButton->Owner()->SetActive(CanTryToShowRV());
    if (!_freeSummonTimer) return;
    // Update may come before Initialize has set a banner. The cast below is to a reference and
    // would throw for a timed feature that isn't an ITimedFeature.
    const auto timed = _banner ? _banner->GetFirstX1TimedFeature() : nullptr;
    const auto left = timed ? dynamic_cast<ITimedFeature&>(*timed).GetTimeLeft() : std::nullopt;
    const auto two = [](int number) { return Format("{0:00}", number); };
    _freeSummonTimer->SetText(
        left ? Format(Localization::GetTranslation("free_in"),
                      Format("{0}:{1}:{2}", two(left->Hours()), two(left->Minutes()), two(left->Seconds())))
             : "");
}

// Summons

const char* SummonScreen::Placement() const {
    const auto& price = _summonX1Button->Transaction();
    return Unwrap<FreeTransaction>(price) ? "DailyFreeSummon"
           : Unwrap<AdTransaction>(price) ? "RVSummon"
                                          : nullptr;
}

void SummonScreen::Summon(const Ref<SummonScreen>& page, const Ref<BannerSO>& banner, int amount,
                          const char* placement, bool isForGems) {
    if (page) page->_lastWasForGems = isForGems;
    // The fixed rewards are taken out as they are read, so they serve a single summon and the next
    // one passes none.
    auto rewards = page ? std::exchange(page->_overrideRewards, {}) : std::nullopt;
    const auto result = SummonManager::Instance()->Summon(*banner, amount, std::move(rewards));
    if (placement && banner->Token())
        GetGameplayAnalyticsService()->FakeItemTransaction(banner->Token(), amount, placement);
    if (page) page->PlayVisuals(result);
}

void SummonScreen::PlayVisuals(const SummonResult& result) {
    constexpr float chargeDuration = 1.1f;
    Ref<RaritySO> best;
    // Items without a rarity are skipped, and best stays null if none has one.
    for (const RewardData& reward : result.Rewards) {
        const Ref<RaritySO> rarity = reward.Item->Rarity();
        if (rarity && (!best || *rarity > *best)) best = rarity;
    }
    // Its colour tells already that something rare comes.
    if (best && best->Order >= RaritySO::Epic) ColorPortal(best->Colors.CardColor, chargeDuration);
    // Blocks the controls before the portal charges, so that no second summon can be started from
    // them during the delay.
    SetControlsActive(false);
    _portal->Play("Opens");
    for (const auto& particles : _particleImages) {
        particles->Stop();
        particles->Play();
    }
    _portalChargeSource->Play();
    // The result is copied into the call because the caller's reference may be gone by then.
    // BindTo ties the call to the page, on which the bare this relies.
    Tween::DelayedCall(chargeDuration,
                       [this, result] {
                           BindButtons();
                           _portalOpenSource->Play();
                           ShowReveal(result);
                       })
        .SetRealTime()
        .BindTo(this);
    // Raised at once, while the portal is still charging; OnAnimFinished follows only after the
    // reveal has closed.
    OnSummoned.Raise(result.Rewards);
}

// Hides the controls, which would otherwise be visible between the cards.
void SummonScreen::SetControlsActive(bool isActive) {
    _uiElementGroup->SetInteractable(isActive);
    // Without this, a fade still under way would pull at the same alpha as the new one.
    Tween::KillAll(_uiElementGroup);
    Tween::Fade(_uiElementGroup, isActive ? 1 : 0, 0.3f).SetRealTime();
}

// The buttons stay blocked until the last reveal is closed, because a player can summon again from inside a reveal.
void SummonScreen::ShowReveal(const SummonResult& result) {
    SummonAnimationPopup::Repeat repeat;
    if (_banner) {
        // The number of rewards tells which summon to repeat: one means x1, two or more mean x10.
        const SummonType type = result.Rewards.size() > 1 ? SummonType::X10 : SummonType::X1;
        repeat = [self = Ref(this), type](PurchaseButton& button) { self->BindButton(button, type); };
    }
    Popup::New<SummonAnimationPopup>()
        .OnOpen([self = Ref(this), result, repeat](SummonAnimationPopup& popup) {
            if (self) popup.Initialize(result, self->_portalSpawnPoint->Position(), repeat);
        })
        .OnClose([self = Ref(this)](SummonAnimationPopup& popup) {
            if (!self || !popup.ShouldTriggerCloseEvent) return;
            self->SetControlsActive(true);
            // Takes back the tint that PlayVisuals gives the portal for a rare result.
            if (self->_banner) self->ColorPortal(self->_banner->ButtonArtworkGlowColor(), 0.3f);
            self->OnAnimFinished.Raise();
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
