/*
 * Fills the debug screen with what the feature client and the shop manager hold, and lets its
 * buttons raise triggers, reset state, copy text and start a reload. On its first frame,
 * DebugScreen hands the clients to the enabled sections, which pass their lists on to sub-headers.
 * Messages from the parts go through the DebugScreen singleton to the message tab, and the screen
 * keeps the lines so that it can clear them. Resets are announced through static events; trigger
 * buttons listen to the one for offers and set their counts to 0.
 */
#include "liveops/debugger/DebugScreen.h"

#include <fmt/format.h>

#include "liveops/conditions/Conditions.h"
#include "liveops/debugger/SubHeaders.h"
#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/package/ConfigLoader.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/shop/ShopManager.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"

namespace ombrik::Tesker {

DESCRIBE(DebugScreen, _offersSection, _campaignSection, _shopSection, _noServicesMessage, _messageTabTop,
         _offerMessage, _closeBtn)
DESCRIBE(MessageTabTop, _closeBtn, _scrollContent)
DESCRIBE(OfferMessage, _nameText, _statusText, _infoText)
DESCRIBE(OffersSection, _subHeader, _invalidOffers, _contentTransform, _contentInvalidTransform,
         _offersUrlTXT, _offersUrlCopyBtn, _serverDataCopyBtn, _triggersSection)
DESCRIBE(CampaignSection, _campaignSubHeader, _campaignsUrlTXT, _campaignsUrlCopyBtn, _serverDataCopyBtn,
         _contentTransform)
DESCRIBE(ShopSection, _shopIdTxt, _defaultTxt, _shopUrlTxt, _shopUrlCopyBtn, _shopDataCopyBtn,
         _contentTransform, _subHeader)
DESCRIBE(TriggersSection, _buttonPrefab, _triggersButtonLinePrefab, _contentTransform)
DESCRIBE(TriggerButton, _btnTriggerTxt, _btnFrequencyTxt, _triggerBtn)
DESCRIBE(MainButtonsSection, _resetBtn)
DESCRIBE(ResetCampaignsButton, _resetBtn)
DESCRIBE(DebuggerHotReload, _hotReloadButton)
DESCRIBE(DebuggerSimulationTimeout, _timeoutInputField)
DESCRIBE(HeaderUI, _toggle, _arrowTransform, _sectionContent)
DESCRIBE(Footer)

Event<> MainButtonsSection::OnResetOffers;
// Static, so a listener can subscribe without having a button at hand.
Event<> ResetCampaignsButton::OnResetCampaigns;

namespace {

// The events are static and so outlive the components that subscribe to them. This hook empties
// both, so that no handlers are carried over.
const ResetHook eventsReset([] {
    MainButtonsSection::OnResetOffers.RemoveAll();
    ResetCampaignsButton::OnResetCampaigns.RemoveAll();
});

// Returns void, which lets the Init methods report a problem and leave in one statement.
void Say(const std::string& message) { DebugScreen::Instance()->ShowTabMessage(message); }

// The callback copies both texts, so a click puts on the clipboard what was known when the section
// was initialised, not what the client holds by then.
void CopyOnClick(const Ref<Button>& button, const std::string& text, const std::string& message) {
    button->Clicked.Add(&*button, [=] {
        Device::SetClipboard(text);
        Say(message);
    });
}

// The label is rich text: the name appears in bold and the address in black. The address is
// inserted as it is.
void ShowUrl(const Ref<Text>& label, const char* name, const std::string& url) {
    label->SetText(std::string("<b>") + name + " URL:</b>  <color=black>" + url + "</color>");
}

}  // namespace

// Offers and campaigns share one setting because both are fed by the feature client. The message
// about missing services appears only if offers and the shop are both switched off. Closing merely
// deactivates the object, so its contents are kept.
void DebugScreen::OnFirstFrame() {
    _closeBtn->Clicked.Add(this, [this] { Owner()->SetActive(false); });
    const TeskerLiveSettings& settings = TeskerLive::Settings();
    _offersSection->Owner()->SetActive(settings.IsOfferEnabled);
    _campaignSection->Owner()->SetActive(settings.IsOfferEnabled);
    _shopSection->Owner()->SetActive(settings.IsShopEnabled);
    _noServicesMessage->SetActive(!settings.IsOfferEnabled && !settings.IsShopEnabled);
    if (settings.IsOfferEnabled) {
        _offersSection->Init(TeskerLive::FeatureClient());
        _campaignSection->Init(TeskerLive::FeatureClient());
    }
    if (settings.IsShopEnabled) _shopSection->Init(TeskerLive::ShopManager());
}

// Unlike ShowMessage, this also opens the tab. Several lines can therefore be added with
// ShowMessage first and revealed by one call of this.
void DebugScreen::ShowTabMessage(const std::string& message) {
    _messageTabTop->Owner()->SetActive(true);
    ShowMessage(message);
}

void DebugScreen::ShowMessage(const std::string& name, const std::string& status, const std::string& info) {
    const auto line = Instantiate(_offerMessage, _messageTabTop->ScrollContent());
    // Remembered so that ClearTabMessage can destroy the line later.
    _offerMessages.push_back(line->Owner());
    line->Init(name, status, info);
}

void DebugScreen::ClearTabMessage() {
    // The exchange empties the member before the first line is destroyed, so the list never holds
    // lines that are already gone.
    for (const auto& line : std::exchange(_offerMessages, {})) Destroy(line);
}

void MessageTabTop::OnCreated() {
    _closeBtn->Clicked.Add(this, [this] {
        // Clearing before hiding means that the next message opens a tab without old lines.
        DebugScreen::Instance()->ClearTabMessage();
        Owner()->SetActive(false);
    });
}

void OfferMessage::Init(const std::string& name, const std::string& status, const std::string& info) {
    _nameText->SetText(name);
    _statusText->SetText(status);
    _infoText->SetText(info);
    // Empty parts are hidden altogether, so a plain message, which has neither status nor info,
    // shows only its name text.
    _statusText->Owner()->SetActive(!status.empty());
    _infoText->Owner()->SetActive(!info.empty());
}

void OffersSection::Init(const std::shared_ptr<FeatureClient>& client) {
    if (!client) return Say("The Debug OffersManager is null");
    // Without an answer from the service, the address and the copy buttons stay as they are, but
    // the lists below are still filled.
    if (const auto& answer = client->ConfigResponse()) {
        ShowUrl(_offersUrlTXT, "Offers", answer->Url);
        CopyOnClick(_offersUrlCopyBtn, answer->Url, "Offers URL copied to clipboard");
        CopyOnClick(_serverDataCopyBtn, client->Payload(), "Offers Server data copied to clipboard");
    }
    _subHeader->Init(client->GetActiveFeatures(), _contentTransform);
    // Invalid features go through a second sub-header into a container of their own, apart from
    // the active ones.
    _invalidOffers->Init(client->GetInvalidFeatures(), _contentInvalidTransform);
    _triggersSection->Init(client);
}

// Works on the same client as OffersSection, so the address and the copied payload are the same
// there and here; only the list differs.
void CampaignSection::Init(const std::shared_ptr<FeatureClient>& client) {
    if (!client) return Say("The Debug features client is null");
    if (const auto& answer = client->ConfigResponse()) {
        ShowUrl(_campaignsUrlTXT, "Campaigns", answer->Url);
        CopyOnClick(_campaignsUrlCopyBtn, answer->Url, "Campaigns URL copied to clipboard");
        CopyOnClick(_serverDataCopyBtn, client->Payload(), "Campaigns Server dat copied to clipboard");
    }
    _campaignSubHeader->Init(client->GetCampaigns(), _contentTransform);
}

void ShopSection::Init(const std::shared_ptr<Shop::ShopManager>& shop) {
    if (!shop) return Say("The Debug ShopManager is null");
    // The shop's id and default flag are shown even if there is no answer to take an address from.
    const Shop::GameShop& gameShop = shop->GameShop();
    _shopIdTxt->SetText("<b>Shop ID:</b> " + gameShop.Id);
    _defaultTxt->SetText(std::string("<b>Default Shop:</b> ") + (gameShop.IsDefaultStore ? "True" : "False"));
    if (const auto& answer = shop->ConfigResponse()) {
        ShowUrl(_shopUrlTxt, "Shop", answer->Url);
        CopyOnClick(_shopUrlCopyBtn, answer->Url, "Shop URL copied to clipboard");
        CopyOnClick(_shopDataCopyBtn, shop->RemoteConfig(), "Shop Server data copied to clipboard");
    }
    _subHeader->Init(gameShop, _contentTransform);
}

void TriggersSection::Init(const std::shared_ptr<FeatureClient>& client) {
    if (!client) return Say("The Debug OffersManager is null");
    for (const auto& feature : client->GetActiveFeatures()) {
        for (const auto& trigger : feature->Triggers) {
            // Several features can share a trigger, but it gets one button. That button is
            // initialised with the first feature that has the trigger.
            if (!_triggers.insert(trigger).second) continue;
            // The set already contains the new trigger, so an odd size starts a line: the first
            // and third triggers open one each, and the second joins the first.
            if (_triggers.size() % 2 == 1)
                _currentLineTR = Instantiate(_triggersButtonLinePrefab, _contentTransform);
            Instantiate(_buttonPrefab, _currentLineTR)->Init(trigger, client, *feature);
        }
    }
}

void TriggerButton::Init(const std::string& trigger, const std::shared_ptr<FeatureClient>& client,
                         const IFeature& feature) {
    _appEvent = trigger;
    _btnTriggerTxt->SetText(trigger);
    // The handler holds the client, so the client lives at least as long as this subscription.
    _triggerBtn->Clicked.Add(this, [this, client] { OnClick(client); });
    const auto frequency = feature.GetCondition<FrequencyConditions>();
    // Starts from the count that the feature's condition has kept, or from 0 if it has no such
    // condition.
    ShowCount(frequency ? frequency->TriggerCount() : 0);
    // The count follows the client's event rather than the click, so OnClick doesn't raise it
    // itself.
    client->EventFired.Add(this, &TriggerButton::SetFrequencyText);
    MainButtonsSection::OnResetOffers.Add(this, &TriggerButton::OnResetOffers);
}

// Changes the number and its text together; the start value, the events and the reset all come
// through here.
void TriggerButton::ShowCount(int count) {
    _triggerCount = count;
    _btnFrequencyTxt->SetText(std::to_string(count));
}

void TriggerButton::SetFrequencyText(const std::string& fired) {
    // Each button hears every fired event and picks out its own by name, ignoring case: if the
    // count is 3, a match makes it 4.
    if (EqualIgnoringCase(fired, _appEvent)) ShowCount(_triggerCount + 1);
}

// Old lines are cleared before the trigger is raised, and the features are read after it, so the
// lines show its effect. All active features are listed, not only those with this trigger, except
// those with invalid data. ShowMessage doesn't open the tab; the final ShowTabMessage does.
void TriggerButton::OnClick(const std::shared_ptr<FeatureClient>& client) {
    const auto screen = DebugScreen::Instance();
    screen->ClearTabMessage();
    client->Trigger(_appEvent);
    for (const auto& feature : client->GetActiveFeatures()) {
        if (feature->Status() == FeatureStatus::InvalidData) continue;
        const std::string& error = feature->ErrorMessage();
        screen->ShowMessage(feature->Name, feature->Status(),
                            error.empty() ? GetFrequencyInfo(*feature) : error);
    }
    screen->ShowTabMessage("Triggered Offers by " + _appEvent + "\n\n");
}

std::string TriggerButton::GetFrequencyInfo(const IFeature& feature) {
    const auto frequency = feature.GetCondition<FrequencyConditions>();
    if (!frequency) return "";
    // With 2 tries at a frequency of 3, and 1 trigger at a capping of 5, this gives "Triggers: 2 /
    // 3 - Capping: 1 / 5".
    return fmt::format("Triggers: {} / {} - Capping: {} / {}", frequency->TriedCount(),
                       frequency->Frequency(), frequency->TriggerCount(), frequency->Capping());
}

void TriggerButton::OnResetOffers() { ShowCount(0); }

void MainButtonsSection::OnCreated() { _resetBtn->Clicked.Add(this, &MainButtonsSection::Reset); }

// Covers the conditions of the active features and then the campaigns as well. The event comes
// last, so listeners run when the state has already been reset.
void MainButtonsSection::Reset() {
    const auto client = TeskerLive::FeatureClient();
    for (const auto& feature : client->GetActiveFeatures()) {
        for (const auto& condition : feature->Conditions) condition->Reset();
        if (feature->Type != "NPO") continue;
        if (const auto chain = std::dynamic_pointer_cast<NPO>(feature)) chain->Reset();
    }
    client->ResetCampaigns();
    Say("All offers have been reset");
    OnResetOffers.Raise();
}

void ResetCampaignsButton::OnCreated() { _resetBtn->Clicked.Add(this, &ResetCampaignsButton::Reset); }

// Leaves the conditions of the offers alone and raises only its own event, so the counts on the
// trigger buttons stay.
void ResetCampaignsButton::Reset() {
    TeskerLive::FeatureClient()->ResetCampaigns();
    Say("All campaigns have been reset");
    OnResetCampaigns.Raise();
}

void DebuggerHotReload::OnCreated() {
    _hotReloadButton->Clicked.Add(this, [] {
        // Nothing waits for the reload, so the message is posted without regard to when it ends.
        TeskerLive::Reload().Forget();
        Say("TeskerLive Hot Reloaded");
    });
}

void DebuggerSimulationTimeout::OnFirstFrame() {
    _timeoutInputField->SetContentType(ContentType::IntegerNumber);
    _timeoutInputField->ValueChanged.Add(this, [](const std::string& text) {
        // Text that can't be read as a number is logged, and the previous time-out stays in force.
        if (const auto timeout = ParseInt(text))
            ConfigLoader::SimulationTimeout = *timeout;
        else
            Log::Error("Invalid input. Please enter a valid integer.");
    });
}

void HeaderUI::OnCreated() {
    // Runs only when the toggle changes; until then the section and its arrow stay as the scene
    // has them.
    _toggle->ValueChanged.Add(this, [this](bool isOpen) {
        _sectionContent->SetActive(isOpen);
        TurnArrow(_arrowTransform, isOpen);
    });
}

void Footer::OnFirstFrame() { Owner()->SetAsLastSibling(); }

}  // namespace ombrik::Tesker
