/*
 * Shows progress towards the rewards linked to a banner, and lets the player claim them.
 * BannerFeatureGauge holds the feature and redraws it regularly; its subclasses accept one kind of
 * feature through Validate and decide what a tap does. PitySummonButton opens a SummonPopup, while
 * SummonTokenGauge claims directly or explains itself. In the popup, TrySummon claims the reward,
 * Play runs the summon's animation with the popup faded out, and Return brings the popup back with
 * fresh progress.
 */
#include "collection/reveal/BannerFeatureViews.h"

#include "collection/reveal/DropRatesPopup.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/config/FirstTimeExperience.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/PopupBuilder.h"
#include "framework/widgets/UIProgressBar.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(BannerFeatureGauge, _gaugeFillBar, _gaugeText, _nameText, _availableRoot, _button)
DESCRIBE(PitySummonButton)
DESCRIBE(SummonTokenGauge, _infoPanel, _infoText)
DESCRIBE(SummonPopup, _screenParent, _titleText, _conditionText, _progressText, _progressBar, _ticket,
         _summonButton, _summonButtonSprite, _summonButtonDisabledSprite, _rootCanvasGroup, _notEnoughText,
         TrySummon, ShowInfos)

namespace {

std::string Count(const BannerLinkedFeature& feature) {
    return Format("{0}/{1}", feature.GetSummonsAmount(), feature.GetTargetAmount());
}

// The banner whose summons lead to it.
std::string SourceOf(const AdditionalSummon& feature) {
    for (const auto& banner : SummonManager::Instance()->GetAllBanners()) {
        for (const auto& each : banner->Features()) {
            // Features are compared by address, so this must be the very object that the banner
            // holds. If no banner has it, the name is empty.
            if (each.get() == &feature) return banner->GetLocalizedName();
        }
    }
    return "";
}

}  // namespace

void BannerFeatureGauge::OnCreated() {
    _button->Clicked.Add([this] {
        // A tap can come before Initialize or after a rejected feature. This check lets OnTapped
        // use _feature without one of its own.
        if (_feature)
            OnTapped();
        else
            Log::Error(NotInitialized(), this);
    });
}

void BannerFeatureGauge::Initialize(const std::shared_ptr<BannerLinkedFeature>& feature) {
    // A feature of the wrong kind is treated like a missing one, so a subclass can rely on the
    // type of _feature.
    _feature = feature && Validate(*feature) ? feature : nullptr;
    if (!_feature) {
        Log::Error(NotInitialized(), this);
        Owner()->SetActive(false);
        return;
    }
    // Comes before Refresh, which may hide the gauge again while the summon tutorial is
    // unfinished.
    Owner()->SetActive(true);
    Refresh();
    _nameText->SetText(_feature->Metadata.GetLocalizedTitle());
}

void BannerFeatureGauge::Refresh() {
    if (GetRemoteConfiguration<ABTestingFTUE>()->Activate &&
        !TutorialHelpers::AreTutorialsCompleted(TutorialId::Summon))
        return Owner()->SetActive(false);
    _gaugeFillBar->SetFillAmount(_feature->Progress());
    _gaugeText->SetText(Count(*_feature));
    _availableRoot->SetActive(_feature->IsCompleted());
}

void BannerFeatureGauge::Update() {
    // Polls on every 60th frame, about once a second at 60 frames per second, and pauses while the
    // game reloads.
    if (_feature && Clock::FrameCount() % 60 == 0 && !NakamaManager::ReloadingGame()) Refresh();
}

bool PitySummonButton::Validate(const BannerLinkedFeature& feature) const {
    return dynamic_cast<const AdditionalSummon*>(&feature) != nullptr;
}

void PitySummonButton::OnTapped() {
    Refresh();
    // The cast succeeds because Validate admitted only this type. The lambda holds its own shared
    // pointer, so the feature stays alive until the popup opens.
    Popup::New<SummonPopup>().OnOpen([feature = std::dynamic_pointer_cast<AdditionalSummon>(_feature)](
                                         SummonPopup& popup) { popup.Initialize(feature); });
}

bool SummonTokenGauge::Validate(const BannerLinkedFeature& feature) const {
    return dynamic_cast<const BonusSummonToken*>(&feature) != nullptr;
}

void SummonTokenGauge::Initialize(const std::shared_ptr<BannerLinkedFeature>& feature) {
    BannerFeatureGauge::Initialize(feature);
    // The base class leaves _feature null if it rejected the feature, and then there is no target
    // to put in the text.
    if (_feature)
        _infoText->SetText(
            Format(Localization::GetTranslation("getBonusSummon"), 1, _feature->GetTargetAmount()));
}

void SummonTokenGauge::OnTapped() {
    if (_feature->IsCompleted()) {
        _feature->ClaimReward();
        return Refresh();
    }
    // Cancels the hiding planned by an earlier tap. Otherwise a second tap after 1.5 seconds would
    // show the panel for only the remaining 0.5. The id set below is what lets this call find it.
    Tween::KillAll(_infoPanel);
    _infoPanel->SetActive(true);
    Tween::DelayedCall(2, [panel = _infoPanel] { panel->SetActive(false); })
        .SetRealTime()
        .SetId(_infoPanel)
        .BindTo(_infoPanel);
}

// The popup

void SummonPopup::Initialize(const std::shared_ptr<AdditionalSummon>& feature) {
    _additionalSummon = feature;
    _summonScreen = Instantiate(feature->SummonScreen(), _screenParent).As<SummonScreen>();
    _summonScreen->Owner()->SetActive(true);
    _titleText->SetText(feature->Metadata.GetLocalizedTitle());
    _ticket->SetSprite(feature->Banner()->ButtonArtwork);
    _notEnoughText->SetActive(false);
    Refresh();
}

void SummonPopup::Refresh() {
    const AdditionalSummon& feature = *_additionalSummon;
    _conditionText->SetText(Format(Localization::GetTranslation("summonGears"), feature.GetTargetAmount(),
                                   feature.RewardAmount(), SourceOf(feature)));
    _progressBar->SetProgress(feature.Progress());
    _progressText->SetText(Count(feature));
    // Only the picture changes. The button still reacts, so that TrySummon can explain that there
    // aren't enough summons.
    _summonButton->SetSprite(feature.IsCompleted() ? _summonButtonSprite : _summonButtonDisabledSprite);
}

void SummonPopup::ShowInfos() { DropRatesPopup::Show(_additionalSummon->Banner()); }

void SummonPopup::TrySummon() {
    if (!_additionalSummon->IsCompleted()) return _notEnoughText->SetActive(true);
    // The connection lasts only until this method returns, so the reward event has to be raised
    // within ClaimReward for Play to run. It also keeps handlers from piling up over repeated
    // claims.
    const ScopedConnection claimed =
        _additionalSummon->OnRewardsClaimed.Add([this](const SummonResult& result) { Play(result); });
    _additionalSummon->ClaimReward();
}

void SummonPopup::Play(const SummonResult& result) {
    // Blocks further taps, such as a second summon, until Return.
    _rootCanvasGroup->SetInteractable(false);
    // Connected before the visuals start, so that an animation which ends at once is still
    // noticed.
    _summonScreen->OnAnimFinished.Add(this, &SummonPopup::Return);
    _summonScreen->PlayVisuals(result);
    Tween::Fade(_rootCanvasGroup, 0, 0.4f);
}

void SummonPopup::Return() {
    // Play connects anew for each summon; without this, the second one would call Return twice.
    _summonScreen->OnAnimFinished.Remove(this, &SummonPopup::Return);
    Refresh();
    _rootCanvasGroup->SetInteractable(true);
    // Stops a fade-out that is still running, which would otherwise work against the fade-in.
    Tween::KillAll(_rootCanvasGroup);
    Tween::Fade(_rootCanvasGroup, 1, 0.4f);
}

}  // namespace ombrik
