/*
 * Draws progress in a chain as a slider with separators between the steps, a portrait of the grand
 * prize and an icon for the next reward. Initialize builds what stays the same for a chain, then
 * calls Refresh, which reads the saved step again. Refresh needs Initialize to have run, and
 * should follow each change of the save.
 */
#include "commerce/chains/ProgressBar.h"

#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/TLDataBridge.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Slider.h"

namespace ombrik {

DESCRIBE(ProgressBar, _portrait, _portraitText, _progressBar, _progressBarContainer,
         _progressBarLineSeparatorPrefab, _progressBarText, _importantReward, _importantRewardIcon)

namespace {

// Places the mark at that part of its parent's width.
void PlaceAt(float part, const SceneObject& mark) {
    // Both anchors get the same X, and the offset from them is zero, so the mark keeps its
    // relative place when the parent changes width.
    const auto place = RectTransform::Of(mark);
    place->SetAnchors({part, place->AnchorMin().Y}, {part, place->AnchorMax().Y});
    place->SetAnchoredX(0);
}

}  // namespace

void ProgressBar::Initialize(const std::shared_ptr<Tesker::NPO>& chain) {
    Initialize(chain, GetLiveOpsManager()->DataBridge()->GetConfig(*chain)->UIConfig,
               SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(LiveFeatureDefinition(*chain)));
}

void ProgressBar::Initialize(const std::shared_ptr<Tesker::NPO>& chain, const Ref<UIConfig>& config,
                             const std::shared_ptr<ChainedOfferSave>& save) {
    _npo = chain;
    _config = config;
    _save = save;
    // Separators of an earlier call are removed first, so initializing again doesn't pile them up.
    for (const auto& separator : std::exchange(_separators, {})) Destroy(separator);
    const int count = chain->TotalChainSteps();
    for (int i = 1; i < count; ++i) {
        const auto separator = Instantiate(_progressBarLineSeparatorPrefab, _progressBarContainer);
        // 4 steps give separators at 0.25, 0.5 and 0.75, with none at the ends. Without the cast,
        // integer division would put them all at 0.
        PlaceAt(static_cast<float>(i) / count, *separator);
        _separators.push_back(separator);
    }
    const auto prize = ChainedOfferUtility::GetGrandPrize(chain);
    _portrait->SetSprite(prize ? ChainedOfferUtility::GetOfferSprite(*prize, *config) : nullptr);
    // An amount of 1 isn't written.
    _portraitText->SetText(prize && prize->Amount() != 1 ? Format("{0}", prize->Amount()) : "");
    Refresh();
}

void ProgressBar::Refresh() {
    const int count = _npo->TotalChainSteps();
    _progressBar->SetNormalizedValue(static_cast<float>(_save->CurrentStepIndex) / count);
    _progressBarText->SetText(Format("{0}/{1}", _save->CurrentStepIndex, count));
    _importantReward->SetActive(false);
    // The icon stays hidden until this call. Binding it to this component matters because the
    // lambda holds a bare pointer.
    Tween::DelayedCall(0.2f, [this] { ShowNextReward(); }).SetRealTime().BindTo(this);
}

void ProgressBar::ShowNextReward() {
    const int step = _save->CurrentStepIndex;
    // On the last step the icon stays hidden, as Refresh left it: it would land at the very end of
    // the bar.
    if (step >= _npo->TotalChainSteps() - 1) return;
    const auto rewards = ChainedOfferUtility::GetStepRewards(*_npo, step);
    if (rewards.empty()) return;
    _importantReward->SetActive(true);
    _importantRewardIcon->SetSprite(ChainedOfferUtility::GetOfferSprite(rewards.front(), *_config));
    // The icon stands one step ahead of the filled part: at step 1 of 5 the bar is filled to 0.2
    // and the icon is at 0.4.
    PlaceAt(static_cast<float>(step + 1) / _npo->TotalChainSteps(), *_importantReward);
}

}  // namespace ombrik
