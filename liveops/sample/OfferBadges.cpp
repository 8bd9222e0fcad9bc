/*
 * Shows a badge for each active offer that may display one, and lets a click on it trigger the
 * offer. After the package has started, `BadgeLoader` creates the canvas and a manager, which
 * creates the badges. A badge hides itself when its countdown ends or a status rules it out, and
 * the manager brings it back on being enabled, if the feature client allows it.
 */
#include "liveops/sample/OfferBadges.h"

#include "liveops/conditions/Conditions.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/Countdown.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/sample/FeaturePopup.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik::Tesker {

DESCRIBE(OfferBadgeUI, _button, _badgeImage, _countdown, _offerNameText)
DESCRIBE(OfferBadgesManagerUI, _badgesContainer)
DESCRIBE(BadgeLoader)

namespace {
bool ShouldDisplay(const std::shared_ptr<IFeature>& feature) {
    return TeskerLive::FeatureClient()->ShouldDisplayBadge(feature);
}
}  // namespace

void OfferBadgeUI::Init(const std::shared_ptr<IFeature>& feature) {
    _feature = feature;
    _countdown->Init(feature->Visual.ShowBadgeCountdown, feature->GetCondition<TimeConditions>());
    _offerNameText->SetText(feature->Name);
    _badgeImage->SetSprite(UIOffersConfigSO::Load()->GetBadgeIconById(feature->Visual.BadgeIcon));
    // The handler drops the second argument of the event and passes on the status alone.
    _statuses = feature->StatusChanged.Add(
        this, [this](const std::string& status, auto) { OnStatusChanged(status); });
    _button->Clicked.Add(this, [this] {
        AnalyticsTracker::TrackOfferBadgeClicked(_feature->Id, _feature->Name);
        _feature->TryTrigger("", true);
    });
}

void OfferBadgeUI::ShowBadge() { Owner()->SetActive(true); }
void OfferBadgeUI::Hide() { Owner()->SetActive(false); }

void OfferBadgeUI::OnEnabled() {
    // The badge can be enabled before `Init` has given it a feature. That showing isn't reported
    // here, so the manager reports it after `Init`.
    if (_feature) AnalyticsTracker::TrackOfferBadgeShown(_feature->Id, _feature->Name);
}

void OfferBadgeUI::Update() {
    if (_countdown->IsOver()) Hide();
}

void OfferBadgeUI::OnStatusChanged(const std::string& status) {
    // A rewarded purchase finishes an offer of type "1PO". Other types keep their badge then,
    // unless one of the other conditions hides it.
    const bool isBought = status == FeatureStatus::PurchaseRewarded && _feature->Type == "1PO";
    if (status == FeatureStatus::InvalidData || status == NPOStatus::NPOCompleted || isBought ||
        !ShouldDisplay(_feature))
        Hide();
}

void OfferBadgesManagerUI::Init(const std::vector<Ref<SceneObject>>& templates,
                                const std::vector<std::shared_ptr<IFeature>>& features) {
    for (const auto& feature : features) {
        if (!ShouldDisplay(feature)) continue;
        // Every badge is made from the first template, so the list mustn't be empty once there is
        // a feature to display.
        const auto badge = Instantiate(templates.at(0), _badgesContainer)->GetComponent<OfferBadgeUI>();
        badge->Init(feature);
        _offerBadges.push_back(badge);
        AnalyticsTracker::TrackOfferBadgeShown(feature->Id, feature->Name);
    }
}

void OfferBadgesManagerUI::OnEnabled() {
    for (const auto& badge : _offerBadges) {
        // Hidden badges stay in the list and are asked about again here; those already active are
        // left alone.
        if (!badge->Owner()->IsActive() && ShouldDisplay(badge->Feature())) badge->ShowBadge();
    }
}

// Activating the object also leads to `OnEnabled`, so badges that have become valid again return
// with the rest.
void OfferBadgesManagerUI::ShowAllBadges() { Owner()->SetActive(true); }
void OfferBadgesManagerUI::HideAllBadges() { Owner()->SetActive(false); }

void BadgeLoader::OnCreated() {
    _initialized = TeskerLive::SubscribeOnInitFinishedEvent([this] { Reload(); });
}

void BadgeLoader::Reload() {
    // A repeated load removes the old canvas with its badges first, or they would appear twice.
    if (_canvasTR) DestroyNow(_canvasTR);
    const auto config = UIOffersConfigSO::Load();
    _canvasTR = Instantiate(config->TeskerLiveCanvas);
    _offerBadgesManagerUI =
        Instantiate(config->OfferBadgesManager, _canvasTR)->GetComponent<OfferBadgesManagerUI>();
    _offerBadgesManagerUI->Init(config->OfferBadges, TeskerLive::FeatureClient()->GetActiveFeatures());
}

void BadgeLoader::ShowAllBadges() {
    // Before the first `Reload` there is no manager, so the call does nothing and isn't remembered
    // for later.
    if (_offerBadgesManagerUI) _offerBadgesManagerUI->ShowAllBadges();
}

void BadgeLoader::HideAllBadges() {
    if (_offerBadgesManagerUI) _offerBadgesManagerUI->HideAllBadges();
}

}  // namespace ombrik::Tesker
