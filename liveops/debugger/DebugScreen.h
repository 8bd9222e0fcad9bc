#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "liveops/debugger/MonoSingleton.h"
#include "platform/core/Event.h"

namespace ombrik {
class Button;
class Text;
class TextInput;
class Toggle;
}  // namespace ombrik

namespace ombrik::Tesker {

class CampaignSubHeader;
class CampaignSection;
class FeatureClient;
class IFeature;
class MessageTabTop;
class OfferMessage;
class OffersSection;
class OffersSubHeader;
class ShopSection;
class ShopSubheader;
class TriggerButton;
class TriggersSection;
namespace Shop {
class ShopManager;
}

// Shows developers what the package has loaded, and lets them try triggers, resets and another start. Each
// start of the package gets a new one; see `TeskerLiveDebuggerManager`.
class DebugScreen : public MonoSingleton<DebugScreen> {
    DESCRIBED_CLASS(DebugScreen, Component)

public:
    // Adds a line to the message tab, which covers the top of the screen until it is empty.
    void ShowTabMessage(const std::string& message);
    void ShowMessage(const std::string& name, const std::string& status = {}, const std::string& info = {});
    void ClearTabMessage();

    void OnFirstFrame() override;

private:
    Ref<OffersSection> _offersSection;
    Ref<CampaignSection> _campaignSection;
    Ref<ShopSection> _shopSection;
    Ref<SceneObject> _noServicesMessage;
    Ref<MessageTabTop> _messageTabTop;
    Ref<OfferMessage> _offerMessage;
    Ref<Button> _closeBtn;
    std::vector<Ref<SceneObject>> _offerMessages;
};

class MessageTabTop : public Component {
    DESCRIBED_CLASS(MessageTabTop, Component)

public:
    void OnCreated() override;
    const Ref<SceneObject>& ScrollContent() const { return _scrollContent; }

private:
    Ref<Button> _closeBtn;
    Ref<SceneObject> _scrollContent;
};

class OfferMessage : public Component {
    DESCRIBED_CLASS(OfferMessage, Component)

public:
    void Init(const std::string& name, const std::string& status, const std::string& info);

private:
    Ref<Text> _nameText, _statusText, _infoText;
};

class OffersSection : public Component {
    DESCRIBED_CLASS(OffersSection, Component)

public:
    void Init(const std::shared_ptr<FeatureClient>& client);

private:
    Ref<OffersSubHeader> _subHeader, _invalidOffers;
    Ref<SceneObject> _contentTransform, _contentInvalidTransform;
    Ref<Text> _offersUrlTXT;
    Ref<Button> _offersUrlCopyBtn, _serverDataCopyBtn;
    Ref<TriggersSection> _triggersSection;
};

class CampaignSection : public Component {
    DESCRIBED_CLASS(CampaignSection, Component)

public:
    void Init(const std::shared_ptr<FeatureClient>& client);

private:
    Ref<CampaignSubHeader> _campaignSubHeader;
    Ref<Text> _campaignsUrlTXT;
    Ref<Button> _campaignsUrlCopyBtn, _serverDataCopyBtn;
    Ref<SceneObject> _contentTransform;
};

class ShopSection : public Component {
    DESCRIBED_CLASS(ShopSection, Component)

public:
    void Init(const std::shared_ptr<Shop::ShopManager>& shop);

private:
    Ref<Text> _shopIdTxt, _defaultTxt, _shopUrlTxt;
    Ref<Button> _shopUrlCopyBtn, _shopDataCopyBtn;
    Ref<SceneObject> _contentTransform;
    Ref<ShopSubheader> _subHeader;
};

// A button for each trigger, two in a row.
class TriggersSection : public Component {
    DESCRIBED_CLASS(TriggersSection, Component)

public:
    void Init(const std::shared_ptr<FeatureClient>& client);

private:
    Ref<TriggerButton> _buttonPrefab;
    Ref<SceneObject> _triggersButtonLinePrefab;
    Ref<SceneObject> _contentTransform;
    std::unordered_set<std::string> _triggers;
    Ref<SceneObject> _currentLineTR;
};

// Raises a trigger as the game would, says how often it was raised, and lists what became of each offer.
class TriggerButton : public Component {
    DESCRIBED_CLASS(TriggerButton, Component)

public:
    void Init(const std::string& trigger, const std::shared_ptr<FeatureClient>& client,
              const IFeature& feature);

private:
    void SetFrequencyText(const std::string& fired);
    void OnClick(const std::shared_ptr<FeatureClient>& client);
    void OnResetOffers();
    void ShowCount(int count);
    static std::string GetFrequencyInfo(const IFeature& feature);  // empty if the offer has no such limits

    Ref<Text> _btnTriggerTxt, _btnFrequencyTxt;
    Ref<Button> _triggerBtn;
    int _triggerCount = 0;
    std::string _appEvent;
};

class MainButtonsSection : public Component {
    DESCRIBED_CLASS(MainButtonsSection, Component)

public:
    void OnCreated() override;

    static Event<> OnResetOffers;

private:
    void Reset();

    Ref<Button> _resetBtn;
};

class ResetCampaignsButton : public Component {
    DESCRIBED_CLASS(ResetCampaignsButton, Component)

public:
    void OnCreated() override;

    static Event<> OnResetCampaigns;

private:
    void Reset();

    Ref<Button> _resetBtn;
};

class DebuggerHotReload : public Component {
    DESCRIBED_CLASS(DebuggerHotReload, Component)

public:
    void OnCreated() override;

private:
    Ref<Button> _hotReloadButton;
};

// Sets the time-out of requests while the device is in a test of remote values: `ConfigLoader::SimulationTimeout`.
class DebuggerSimulationTimeout : public Component {
    DESCRIBED_CLASS(DebuggerSimulationTimeout, Component)

public:
    void OnFirstFrame() override;

private:
    Ref<TextInput> _timeoutInputField;
};

// Opens and closes a section.
class HeaderUI : public Component {
    DESCRIBED_CLASS(HeaderUI, Component)

public:
    void OnCreated() override;

private:
    Ref<Toggle> _toggle;
    Ref<SceneObject> _arrowTransform;
    Ref<SceneObject> _sectionContent;
};

// Keeps its object below others that are added in the first frame.
class Footer : public Component {
    DESCRIBED_CLASS(Footer, Component)

public:
    void OnFirstFrame() override;
};

}  // namespace ombrik::Tesker
