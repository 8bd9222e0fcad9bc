/*
 * Builds the row of offer buttons and keeps it in step with the live offers. LiveOpsUIManager
 * makes the row on the first frame and again at each OnLiveFeatureUpdate, binding a button to an
 * offer before it activates the button. From then on the button listens to its feature and to
 * OnStepGiven, and destroys its own object once the offer is sold, completed or invalid. A click
 * reports itself, notes the tracking source and triggers the feature.
 */
#include "commerce/chains/EventButton.h"

#include <algorithm>

#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/OfferTracking.h"
#include "commerce/chains/ProgressBar.h"
#include "commerce/chains/TLDataBridge.h"
#include "common/localization/Localization.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/prices/Transactions.h"
#include "items/views/RewardView.h"
#include "liveops/conditions/Conditions.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/Countdown.h"
#include "liveops/package/TeskerLive.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(EventButton, (_icon, Optional), _title, _timer, _button, (_freeBadge, Optional))
DESCRIBE(ChainedOfferShopEventButton, _progressBar, _rewardViewsParent, _rewardViewsSize)
DESCRIBE(LiveOpsUIManager, _buttonsContainer, _isInShop)

namespace {

constexpr std::size_t ShownInShop = 5;

}  // namespace

void EventButton::Initialize(const std::shared_ptr<Tesker::IFeature>& feature, std::string sourceType,
                             std::string sourceValue) {
    _feature = feature;
    _sourceType = std::move(sourceType);
    _sourceValue = std::move(sourceValue);
    _timer->Init(feature->Visual.ShowBadgeCountdown, feature->GetCondition<Tesker::TimeConditions>());
    // Reads the title key from _feature at each call, so the same function serves the first
    // display and later changes of language.
    const auto showTitle = [this] { _title->SetText(Localization::GetTranslation(_feature->Visual.Title)); };
    showTitle();
    Localization::LanguageChanged().Add(this, showTitle);
    const auto config = GetLiveOpsManager()->DataBridge()->GetConfig(*feature)->UIConfig;
    const auto icon = config->GetSprite(feature->Visual.BadgeIcon);
    // A missing badge icon doesn't stop the binding: it is logged, and the full art of the UI
    // config takes its place.
    if (!icon)
        Log::Warning(Format("{0}: there is no badgeIcon \"{1}\"", feature->Id, feature->Visual.BadgeIcon));
    if (_icon) _icon->SetSprite(icon ? icon : config->FullArt());
    _button->Clicked.Add([this] { OnButtonClicked(); });
    // The method is virtual, so for a shop banner this calls the override that also refreshes the
    // progress bar.
    feature->StatusChanged.Add(this, &EventButton::OnFeatureStatusChanged);
    ShowWhetherFree();
    // GiveStep raises this after it has updated the save, so the badge is judged by the step that
    // comes next. Steps of other chains also arrive here and merely cause the same reading again.
    GetLiveOpsManager()->OnStepGiven.Add(this, [this](const auto&...) { ShowWhetherFree(); });
}

// Without a save the chain counts as being at step 0. The range is checked before the step is
// fetched: with 10 steps and a saved index of 10 nothing is left, so the badge is hidden and at()
// isn't reached. A price that the game doesn't know gives null and hides the badge too.
void EventButton::ShowWhetherFree() {
    const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(_feature);
    if (!_freeBadge || !chain) return;
    const auto save = SaveHandler::TryGetSave<ChainedOfferSave>(LiveFeatureDefinition(*chain));
    const int step = save ? save->CurrentStepIndex : 0;
    _freeBadge->SetActive(step < chain->TotalChainSteps() &&
                          std::dynamic_pointer_cast<FreeTransaction>(
                              ChainedOfferUtility::ToITransaction(*chain->Features.at(step))));
}

Json::Members EventButton::ContextParams() const {
    return OfferTrackingUtility::GetContextParams(
        *_feature, {{"offer_source_type", _sourceType}, {"offer_source_value", _sourceValue}});
}

// An object that is enabled before Initialize has no feature yet and reports nothing.
void EventButton::OnEnabled() {
    if (_feature)
        AnalyticsTrackerExtension::TrackOfferBadgeShown(_feature->Id, _feature->Name, ContextParams());
}

void EventButton::OnButtonClicked() {
    AnalyticsTrackerExtension::TrackOfferBadgeClicked(_feature->Id, _feature->Name, ContextParams());
    // Noted before the feature is triggered, so that the source is already there for whatever the
    // trigger opens.
    GetLiveOpsManager()->SetTrackingEventSource(_sourceType, _sourceValue);
    if (const auto menu = GetMainMenuScreen()) menu->SimulateClickOnTab(TabId::Root, false);
    _feature->TryTrigger("", true);
}

void EventButton::OnFeatureStatusChanged(std::string status, std::shared_ptr<Tesker::IFeature> feature) {
    using namespace Tesker;
    // A rewarded purchase ends just the type "1PO". A chain stays after a purchase and goes with
    // NPOCompleted.
    const bool isSold = status == FeatureStatus::PurchaseRewarded && feature->Type == "1PO";
    if (status == FeatureStatus::InvalidData || isSold || status == NPOStatus::NPOCompleted) Destroy(Owner());
}

void ChainedOfferShopEventButton::Initialize(const std::shared_ptr<Tesker::IFeature>& feature,
                                             std::string sourceType, std::string sourceValue) {
    EventButton::Initialize(feature, std::move(sourceType), std::move(sourceValue));
    const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
    if (!chain) return;
    std::vector<LiveOpsReward> rewards;
    for (int index = 0; index < chain->TotalChainSteps(); ++index)
        std::ranges::copy(ChainedOfferUtility::GetStepRewards(*chain, index), std::back_inserter(rewards));
    // Merged before sorting and cutting, so that an item given by several steps takes up one of
    // the five places instead of several.
    rewards = ChainedOfferUtility::SquashRewards(rewards);
    // Highest rarity first; items without a rarity count as -1. Orders 2, none, 3 become 3, 2,
    // none. Equal ones keep their sequence because the sort is stable.
    std::ranges::stable_sort(rewards, std::greater(), [](const LiveOpsReward& reward) {
        return reward.Reward()->Rarity ? reward.Reward()->Rarity->Order : -1;
    });
    if (rewards.size() > ShownInShop) rewards.resize(ShownInShop);
    for (const auto& reward : rewards) {
        _rewardViews.Add(IReward(reward.Pair), _rewardViewsParent, {_rewardViewsSize, _rewardViewsSize})
            ->SetAmount(ChainedOfferUtility::ToRoundedDisplay(reward.Amount()));
    }
    _progressBar->Initialize(chain);
}

void ChainedOfferShopEventButton::OnFeatureStatusChanged(std::string status,
                                                         std::shared_ptr<Tesker::IFeature> feature) {
    EventButton::OnFeatureStatusChanged(status, feature);
    _progressBar->Refresh();
}

void LiveOpsUIManager::OnFirstFrame() {
    DisplayEventsButtons();
    // Later changes arrive through this event; the direct call above covers the offers that are
    // already active.
    GetLiveOpsManager()->OnLiveFeatureUpdate.Add(this, &LiveOpsUIManager::DisplayEventsButtons);
}

// If a button can't be created, the others still are. While the offers are loaded anew, the old buttons stay.
void LiveOpsUIManager::DisplayEventsButtons() {
    const auto client = Tesker::TeskerLive::FeatureClient();
    if (!client || !client->HasConfiguration()) return;
    Discard(_buttons);
    for (const auto& feature : client->GetActiveFeatures()) {
        Guarded("The badge of " + feature->Id, [&] {
            // A return in here leaves the lambda alone, and the loop goes on with the next
            // feature.
            if (!ChainedOfferUtility::ShouldShowButton(*feature)) return;
            const auto looks = GetLiveOpsManager()->DataBridge()->GetConfig(*feature)->UIConfig;
            const auto& prefab = _isInShop ? looks->EventShopButtonPrefab() : looks->EventButtonPrefab();
            if (!prefab) return;
            const auto button = Instantiate(prefab, _buttonsContainer);
            // Listed before it is bound: if Initialize throws, the next rebuild still finds this
            // button among those to discard.
            _buttons.push_back(button);
            if (_isInShop) {
                button->Initialize(feature, "shop_button", "shop_banner");
                // Each new banner moves to the front, so features A, B, C end up as C, B, A.
                button->Owner()->SetAsFirstSibling();
            } else {
                button->Initialize(feature, "badge", "main_menu");
            }
            // Comes last because enabling runs OnEnabled, which needs the bound feature. A button
            // whose binding threw isn't activated here.
            button->Owner()->SetActive(true);
        });
    }
}

}  // namespace ombrik
