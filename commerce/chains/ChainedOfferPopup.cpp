/*
 * Runs the page of one chained offer: it lays the steps out as buttons, marks them as bought,
 * current or ahead, and celebrates each step that is given. Initialize collects the save, the art
 * and the tracking first, because SetUp and the buttons read them. A payment comes back through
 * the manager's OnStepGiven, not from the button, and OnChainedOfferClaimed then refreshes the
 * page. The states are worked out anew from CurrentStepIndex in the save each time. The last step
 * takes its own way, as its goods are shown only after the prize's window closes.
 */
#include "commerce/chains/ChainedOfferPopup.h"

#include <algorithm>

#include "collection/reveal/DropRatesPopup.h"
#include "collection/summon/BannerSO.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/OfferTracking.h"
#include "commerce/chains/ProgressBar.h"
#include "commerce/chains/TLDataBridge.h"
#include "commerce/prices/GetMoreService.h"
#include "common/localization/Localization.h"
#include "framework/screens/UIManager.h"
#include "framework/widgets/ScrollRectExtensions.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/Gear.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "liveops/conditions/Conditions.h"
#include "liveops/package/Countdown.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik {

DESCRIBE(DropRatesTooltip, _tooltipLines)
DESCRIBE(GrandPrizeInfoPopup, _icon, _rewardText, _claimButton, _notClaimableButton, _prizeRoot)
DESCRIBE(ChainedOfferPopup, _offerItemPrefab, _lastItemPrefab, _emptyItemPrefab, _offersLinePrefab,
         _promoImage, _offersContainer, _infoButton, _infoPopup, _titleTxt, _scrollRect, _dropRateTooltip,
         _progressBar, _completeSource, _timerText)

void DropRatesTooltip::Show(const Ref<SceneObject>& place, const BannerSO& banner) {
    // The tooltip is used again for other banners, so lines of the previous one must go first.
    for (const auto& line : _tooltipLines) line->Owner()->SetActive(false);
    for (const auto& category : banner.GetDropCategories()) {
        if (category.IsGXP || !category.Rarity || category.Percentage <= 0) continue;
        // The rarity's order is the index of its line; `at` throws if the prefab has fewer lines
        // than that.
        const auto& line = _tooltipLines.at(category.Rarity->Order);
        line->Owner()->SetActive(true);
        line->SetText(category.Rarity->ColoredLocalizedName() + ": " +
                      DropRatesPopup::Percent(category.Percentage));
    }
    Owner()->SetPosition(place->Position());
    // The steps on the right stand close to the edge of the page.
    constexpr float margin = 16;
    const auto own = RectTransform::Of(*Owner());
    // Half of the free width, less the margin: a parent of 1000 and a tooltip of 400 give 300 - 16
    // = 284, so X stays between -284 and 284. For a tooltip too wide to fit, the max keeps this at
    // 0; a negative value would put clamp's lower bound above its upper one, which is undefined.
    const float farthest = std::max(0.0f, (own->ParentSize().X - own->Width()) / 2 - margin);
    own->SetAnchoredX(std::clamp(own->AnchoredX(), -farthest, farthest));
    Owner()->SetActive(true);
}

void DropRatesTooltip::Update() {
    if (Input::IsPointerPressed()) Owner()->SetActive(false);
}

void GrandPrizeInfoPopup::Initialize(const LiveOpsReward& grandPrize, const Ref<Sprite>& art,
                                     bool isClaimable) {
    _icon->SetSprite(art);
    _rewardText->SetText(grandPrize.Reward()->Name());
    _prize.Add(IReward(grandPrize.Pair), _prizeRoot, {260, 260});
    _claimButton->Owner()->SetActive(isClaimable);
    _notClaimableButton->Owner()->SetActive(!isClaimable);
}

void ChainedOfferPopup::Initialize(const std::shared_ptr<Tesker::IFeature>& feature) {
    OmbrikFeaturePopUp::Initialize(feature);
    _npo = std::dynamic_pointer_cast<Tesker::NPO>(feature);
    _liveFeatureDefinition = LiveFeatureDefinition(*feature);
    // The page holds on to this save and reads the current step from it each time, instead of
    // keeping a copy of the number.
    _save = SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(*_liveFeatureDefinition);
    const auto manager = GetLiveOpsManager();
    _uiConfig = manager->DataBridge()->GetConfig(*feature)->UIConfig;
    _tracking = std::make_shared<ChainedOfferTracking>(_npo, _save);
    auto source = manager->ConsumeTrackingEventSource();
    if (!source) Log::Error("Tracking source type and value not set for ChainedOfferPopup");
    // Without a source the page still opens, and is tracked with two empty strings.
    const auto [type, value] = source.value_or(std::pair<std::string, std::string>());
    _tracking->AddContextParams(type, value);
    _tracking->TrackShown(_save->CurrentStepIndex);
    manager->OnStepGiven.Add(this, &ChainedOfferPopup::OnChainedOfferClaimed);
    SetUp(feature->Visual.Title);
}

void ChainedOfferPopup::SetUp(const std::string& title) {
    const auto art = _uiConfig->GetSprite(_npo->Visual.OfferImage);
    _promoImage->SetSprite(art ? art : _uiConfig->FullArt());
    _titleTxt->SetText(Localization::GetTranslation(title));
    _infoButton->Clicked.Add([this] { _infoPopup->SetActive(!_infoPopup->IsActive()); });
    _dropRateTooltip->Owner()->SetActive(false);
    _timerText->Init(_npo->Visual.ShowCountdown, _npo->GetCondition<Tesker::TimeConditions>());
    // Comes before the scrolling and the wait for the end, since both work on the spawned buttons.
    SpawnButtons();
    _progressBar->Initialize(_npo, _uiConfig, _save);
    StartRoutine(ScrollAtOnce());
    StartRoutine(SellUntilItsEnd());
}

// There are two steps in a row. Every second row is reversed, so that the chain is one winding way.
void ChainedOfferPopup::SpawnButtons() {
    using Direction = ChainedOfferButton::Direction;
    const int count = _npo->TotalChainSteps();
    // A finished chain gets no buttons at all, so the other methods have to cope with an empty
    // list.
    if (_save->CurrentStepIndex >= count) return;
    Ref<SceneObject> row;
    for (int index = 0; index < count; ++index) {
        // Steps 2 and 3 have index / 2 = 1, which is odd, so their row is reversed. Six steps
        // stand as 0 1, then 3 2, then 4 5, and each row begins below the end of the one before.
        const bool isLast = index + 1 == count, isFirstOfRow = index % 2 == 0, runsBack = index / 2 % 2 == 1;
        if (isFirstOfRow) {
            row = Instantiate(_offersLinePrefab, _offersContainer);
            row->GetComponent<HorizontalLayoutGroup>()->SetReversed(runsBack);
        }
        const auto button = Instantiate(isLast ? _lastItemPrefab : _offerItemPrefab, row);
        button->Initialize(_npo, index, *_liveFeatureDefinition, _tracking);
        button->OnPurchaseStarted().Add(this, [this] { _tracking->TrackClicked(_save->CurrentStepIndex); });
        button->OnDropRatesButtonClicked.Add(
            [this](Ref<SceneObject> place, Ref<BannerSO> banner) { _dropRateTooltip->Show(place, *banner); });
        // It is also raised by a press on a step whose turn hasn't come. The comparison leaves
        // those out, so that looking ahead doesn't close the page.
        button->OnNotPaid.Add([=, this] {
            // The button has opened the shop, which this popup covers.
            if (index == _save->CurrentStepIndex && GetMoreService::IsShopUnlocked()) Close();
        });
        // The first of a row points along it and the second points down to the next row. Five
        // steps give Right, Down, Left, Down and None.
        button->PointTo(isLast          ? Direction::None
                        : !isFirstOfRow ? Direction::Down
                        : runsBack      ? Direction::Left
                                        : Direction::Right);
        _spawnedButtons.push_back(button);
    }
    // With an odd count the last row holds a single step, and the empty item takes the second
    // place.
    if (count % 2 == 1) Instantiate(_emptyItemPrefab, row);
    RefreshButtonsStates();
}

Ref<ChainedOfferButton> ChainedOfferPopup::GetFirstButton() const {
    return _spawnedButtons.empty() ? nullptr : _spawnedButtons.front();
}

// From then on it sells nothing more: the steps after it, for which players pay, could no longer be reached.
Routine ChainedOfferPopup::SellUntilItsEnd() {
    // Time runs out without any purchase, so nothing else would refresh the buttons of an open
    // page.
    co_await wait::Until([this] { return _liveFeatureDefinition->IsOver(); });
    RefreshButtonsStates();
}

// Once the chain is complete, the current index equals the number of steps and every step counts
// as bought. After the offer's end a current step with a price falls back to NotCurrent, while one
// that is free or for a video can still be taken. This asks the spawned button, so the buttons
// must exist before the current step is looked up.
ChainedOfferButton::State ChainedOfferPopup::GetStateForIndex(int index) const {
    using State = ChainedOfferButton::State;
    const int current = _save->CurrentStepIndex;
    if (index != current) return index < current ? State::Bought : State::NotCurrent;
    return _liveFeatureDefinition->IsOver() && !_spawnedButtons.at(index)->IsFree() ? State::NotCurrent
                                                                                    : State::Current;
}

void ChainedOfferPopup::RefreshButtonsStates() {
    for (int index = 0; index < std::ssize(_spawnedButtons); ++index)
        _spawnedButtons[index]->SetState(GetStateForIndex(index));
    if (_spawnedButtons.empty()) return;
    const bool isAhead =
        GetStateForIndex(_npo->TotalChainSteps() - 1) == ChainedOfferButton::State::NotCurrent;
    // While the last step is still ahead, a press on it previews the prize. Later the callback
    // must be cleared, or the press that pays would open the preview too.
    _spawnedButtons.back()->SetAdditionalOnClickCallback(
        isAhead ? std::function([this] { OpenGrandPrize({}); }) : nullptr);
}

void ChainedOfferPopup::OnChainedOfferClaimed(LiveFeatureDefinition feature, ChainStep step,
                                              std::vector<RewardData> rewards) {
    // The event tells of any chain, not just of this page's. The second test covers a page that
    // spawned no buttons.
    if (!IsAbout(feature) || step.Index >= std::ssize(_spawnedButtons)) return;
    const auto& button = _spawnedButtons[step.Index];
    button->PlaySuccess();
    RefreshButtonsStates();  // first, so that the step can't be paid twice
    // Has to return before the code below, which takes the button after this one.
    if (step.IsLast) {
        OpenGrandPrize(rewards);
        return;
    }
    _spawnedButtons[step.Index + 1]->FollowUpon(*button);
    std::vector<RewardData> gears;
    // One pass splits the goods: the predicate sets the gears aside as it removes them. Gears are
    // presented in a window, and the rest fly from the button.
    std::erase_if(rewards, [&](const RewardData& reward) {
        const bool isGear = std::dynamic_pointer_cast<Gear>(reward.Item) != nullptr;
        if (isGear) gears.push_back(reward);
        return isGear;
    });
    if (!rewards.empty())
        FlyingCurrencyService::Instance()->BurstRewards(rewards, Vec2::Of(button->Owner()->Position()));
    if (!gears.empty()) RewardPopup::Present(gears).SetBackdrop(BackdropUsage::TriggerEvent);
    _progressBar->Refresh();
    Tween::To(_scrollRect, &ScrollRect::VerticalNormalizedPosition,
              &ScrollRect::SetVerticalNormalizedPosition, PositionOfCurrentStep(), 0.25f)
        .SetEase(Ease::InOutQuad);
    // The button's payment callback added them for this step. For the last step they are removed
    // when the prize's window closes.
    _tracking->RemoveTanClickedFeatureParams();
}

void ChainedOfferPopup::OpenGrandPrize(const std::vector<RewardData>& rewards) {
    const auto prize = ChainedOfferUtility::GetGrandPrize(_npo);
    if (!prize) return;
    // The window outlives this call, so its callbacks keep copies of the goods and the prize. The
    // page itself may be gone by the time it closes, hence the check of `self`.
    Popup::New<GrandPrizeInfoPopup>()
        .OnOpen([=, art = _promoImage->Sprite()](GrandPrizeInfoPopup& popup) {
            popup.Initialize(*prize, art, !rewards.empty());
        })
        .OnClose([=, self = Ref(this)](GrandPrizeInfoPopup&) {
            if (!self) return;
            self->_tracking->RemoveTanClickedFeatureParams();
            if (!rewards.empty()) self->ShowCompletion(rewards, *prize);
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void ChainedOfferPopup::ShowCompletion(const std::vector<RewardData>& rewards, const LiveOpsReward& prize) {
    // The prize's window has just shown the grand prize, so it only flies away. What came out of a surprise is presented.
    const auto isKnown = [&](const RewardData& reward) { return reward.Item->Id() == prize.Reward()->Id; };
    // A single other item is enough for the whole list to be presented.
    if (std::ranges::all_of(rewards, isKnown))
        FlyingCurrencyService::Instance()->BurstRewards(rewards, Vec2::Of(UIManager::ScreenCenter));
    else
        RewardPopup::Present(rewards).SetBackdrop(BackdropUsage::TriggerEvent);
    _completeSource->Play();
    RefreshButtonsStates();
    _progressBar->Refresh();
}

// The scroll position, from 1 at the top to 0, at which the current row stands a quarter of the view below
// its upper edge.
float ChainedOfferPopup::PositionOfCurrentStep() const {
    if (_spawnedButtons.empty()) return 1;
    const int last = static_cast<int>(_spawnedButtons.size()) - 1;
    // After the last purchase the index is one past the end, so it is held at the last button.
    const auto& button = _spawnedButtons[std::min(_save->CurrentStepIndex, last)];
    const auto row = RectTransform::Of(*button->Owner()->Parent());
    const float top = _scrollRect->Content()->WorldRect().Max().Y - row->WorldRect().Max().Y;
    // World units for each unit of the layout. If a row 200 high measures 100 in the world, this
    // is 0.5, and a distance of 300 becomes 600. With a view 800 high, the offset is 600 - 200 =
    // 400.
    const float scale = row->WorldRect().Size().Y / row->Height();
    return ScrollRectExtensions::PositionBelowTop(*_scrollRect,
                                                  top / scale - _scrollRect->Viewport()->Height() / 4);
}

Routine ChainedOfferPopup::ScrollAtOnce() {
    // The rows were spawned in this frame, and their rectangles can be measured only after the
    // layout has placed them.
    co_await wait::EndOfFrame();
    _scrollRect->SetVerticalNormalizedPosition(PositionOfCurrentStep());
}

void ChainedOfferPopup::OnOpen() { FlyingCurrencyService::Instance()->ForceSideInventory = true; }

void ChainedOfferPopup::OnDisabled() {
    OmbrikFeaturePopUp::OnDisabled();
    // Takes back what OnOpen set, or later flights would keep to the side inventory. The service
    // can be null here, and so can the tracking if Initialize never ran.
    if (const auto flight = FlyingCurrencyService::Instance()) flight->ForceSideInventory = false;
    if (_tracking) _tracking->RemoveContextParams();
}

}  // namespace ombrik
