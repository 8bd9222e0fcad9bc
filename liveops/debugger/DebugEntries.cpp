/*
 * Builds the rows that show offers, chains, wheels, campaigns and shop sections to a developer,
 * who can edit time limits and evaluate conditions again from there. The Init of a derived entry
 * calls that of its base class first, because rows are attached to the title line created there.
 * The title line then receives a name and a JSON text. Values become text once, while the rows are
 * built. Buttons and input fields work on the live conditions instead, through pointers held by
 * their callbacks, and the outcome of an evaluation goes to the message tab of DebugScreen.
 */
#include "liveops/debugger/DebugEntries.h"

#include <fmt/ranges.h>

#include "liveops/conditions/Conditions.h"
#include "liveops/debugger/DebugScreen.h"
#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/FeaturesConfig.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/Blackboard.h"
#include "liveops/shop/GameShop.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "platform/data/TextCase.h"
#include "platform/scene/SceneObject.h"

namespace ombrik::Tesker {

DESCRIBE(RowTemplates, LabelPrefab, KeyValuePair, KeyInputPair, KeyButtonPair, LabelAndDivider)

namespace {

// Takes a range of anything fmt can format, so strings and the wheel's Probabilities both fit. An
// empty range gives an empty text, and no separator follows the last part: a and b become "a,b".
std::string Joined(const auto& parts, std::string_view separator = ",") {
    return fmt::format("{}", fmt::join(parts, separator));
}
std::string TextOf(bool value) { return value ? "True" : "False"; }

// The comma matters: the "Days" row of AddTimeRows shows this text and splits the edited one at
// commas again.
std::string DaysOf(const std::vector<DayOfWeek>& days) {
    std::vector<std::string> names;
    for (const DayOfWeek day : days) names.push_back(NameOf(day));
    return Joined(names);
}

// The "Re-evaluate" callbacks end here. They read the error message after the evaluation, so that
// it belongs to the result shown with it.
void Report(std::string_view name, bool result, const std::string& error) {
    DebugScreen::Instance()->ShowTabMessage(
        fmt::format("Operator {}\nevaluated to {}\n with error message:\n{}", name, TextOf(result), error));
}

// Reads the text of a field. If it can't be read, that is logged, and nothing changes.
template <class T>
T Parsed(std::optional<T> value, const std::string& text) {
    // The exception leaves the edit callback before its assignment, which is what keeps the old
    // value in the condition.
    if (!value) throw FormatError("\"" + text + "\" can't be read.");
    return *value;
}

// The feature in the service's format, with its present state.
std::string JsonOf(IFeature& feature) {
    // Starts from the parameters that the feature supplies itself, and adds the fields below to
    // the same object.
    Json json(feature.GetContextParameters());
    json.Set("status", feature.Status());
    const auto setList = [&](const char* name, const std::vector<std::string>& texts) {
        json.Set(name, Json::Array(texts.begin(), texts.end()));
    };
    setList("triggers", feature.Triggers);
    setList("tags", feature.Tags);
    json.Set("campaign", feature.Campaign);
    // A feature without a price gets no price field from here, whereas rewards is set even when
    // the list is empty.
    if (const auto price = feature.GetPrice()) json.Set("price", JsonWriter().Write(*price));
    Json::Array rewards;
    for (const auto& reward : feature.GetRewards()) {
        // Empty elements are skipped, so the array can be shorter than the list from GetRewards.
        if (reward) rewards.push_back(JsonWriter().Write(*reward));
    }
    json.Set("rewards", std::move(rewards));
    return json.ToText();
}

}  // namespace

// Has to run before the first row is added, since AddRow writes to _label.
void TeskerLiveDebugUI::Init() { _label = Instantiate(_templates.LabelPrefab, RootObject); }

// The calls are qualified because this method's own name hides the free function Destroy within
// the class. The title line is tested because it doesn't exist if Init never ran.
void TeskerLiveDebugUI::Destroy() {
    for (const auto& row : _pairs) ombrik::Destroy(row);
    if (_label) ombrik::Destroy(_label->Owner());
}

// Each row goes into two lists: the title line's ItemsInContent, and _pairs, from which Destroy
// later removes the objects.
void TeskerLiveDebugUI::AddRow(const Ref<SceneObject>& row) {
    _label->ItemsInContent.push_back(row);
    _pairs.push_back(row);
}

// The row is registered before it is filled, so Destroy can reach it even if filling it fails. The
// other Create methods keep this order too.
void TeskerLiveDebugUI::CreateValuePair(const std::string& key, const std::string& value) {
    const auto row = Instantiate(_templates.KeyValuePair, RootObject);
    AddRow(row->Owner());
    row->Init(key, value);
}

// The callback gets plain text. Converting it and rejecting bad input is the callback's task, as
// in AddTimeRows.
void TeskerLiveDebugUI::CreateInputPair(const std::string& key, const std::string& value,
                                        std::function<void(const std::string&)> onEdit) {
    const auto row = Instantiate(_templates.KeyInputPair, RootObject);
    AddRow(row->Owner());
    row->Init(key, value, std::move(onEdit));
}

void TeskerLiveDebugUI::CreateButtonPair(const std::string& key, const std::string& buttonTitle,
                                         std::function<void()> onClick) {
    const auto row = Instantiate(_templates.KeyButtonPair, RootObject);
    AddRow(row->Owner());
    row->Init(key, buttonTitle, std::move(onClick));
}

void TeskerLiveDebugUI::CreateLabelAndDivider(const std::string& key) {
    const auto row = Instantiate(_templates.LabelAndDivider, RootObject);
    AddRow(row->Owner());
    row->Init(key);
}

// Without a feature, the entry stays a bare title line. The JSON shows the feature as it is during
// this call. Derived entries call SetupOfferUI again afterwards, with a type of their own.
void OffersDebugUI::Init() {
    TeskerLiveDebugUI::Init();
    if (!_feature) return;
    PopulateValues();
    _label->Init(_feature->Name, JsonOf(*_feature));
    _label->SetupOfferUI(Label::OfferType::OFFER);
}

void OffersDebugUI::PopulateValues() {
    CreateLabelAndDivider("Feature Info");
    CreateValuePair("ID", _feature->Id);
    CreateValuePair("Name", _feature->Name);
    CreateValuePair("Triggers", Joined(_feature->Triggers));
    CreateValuePair("Tags", Joined(_feature->Tags));

    CreateLabelAndDivider("Conditions");
    // A condition that the feature doesn't have leaves out its whole group of rows, including the
    // button.
    if (const auto frequency = _feature->GetCondition<FrequencyConditions>()) {
        CreateValuePair("Frequency", std::to_string(frequency->Frequency()));
        CreateValuePair("Capping", std::to_string(frequency->Capping()));
        AddCheck(frequency);
    }
    if (const auto purchase = _feature->GetCondition<PurchaseConditions>()) {
        CreateValuePair("Cool Down in Hours", std::to_string(purchase->CooldownAfterPurchaseInHours()));
        AddCheck(purchase);
    }
    if (const auto time = _feature->GetCondition<TimeConditions>()) {
        AddTimeRows(time);
        AddCheck(time);
    }

    CreateLabelAndDivider("Operators");
    // The value is the message the operator holds while the row is built. A click evaluates the
    // operator again and reports to the message tab; it doesn't rewrite this row.
    for (const auto& check : _feature->Operators) {
        const std::string key(check->Key());
        CreateValuePair(key, check->ErrorMessage());
        // The captured feature stays alive as long as the callback does, so its blackboard can
        // still be asked for at the time of a click.
        CreateButtonPair("Re-evaluate " + key, "Can use", [feature = _feature, check, key] {
            const bool result = check->Evaluate(&feature->Blackboard());
            Report(key, result, check->ErrorMessage());
        });
    }

    CreateLabelAndDivider("Blackboard entries");
    for (const auto& [key, value] : _feature->Blackboard().GetAll()) CreateValuePair(key, value);
}

// The callback holds the condition, not this entry, so it doesn't depend on the entry's lifetime.
// The reported name is that of the condition's flag with "Conditions" appended.
void OffersDebugUI::AddCheck(const std::shared_ptr<ICondition>& condition) {
    CreateButtonPair("Re-evaluate", "Can use", [condition] {
        const bool result = condition->CanUse();
        Report(NameOf(condition->GetFlag()) + "Conditions", result, condition->ErrorMessage());
    });
}

// Each callback parses first and assigns afterwards, so unreadable text leaves the condition as it
// was. The callbacks run after this method has returned, which is why they copy the pointer and
// the parsers instead of referring to them.
void OffersDebugUI::AddTimeRows(const std::shared_ptr<TimeConditions>& time) {
    const auto parseDate = [](const std::string& text) {
        // The month comes first in the usual form, so a text that starts with 02/03 means 3
        // February. ISO is tried only if this form doesn't fit.
        const auto usual = DateTime::TryParse(text, "MM/dd/yyyy HH:mm:ss");
        return Parsed(usual ? usual : DateTime::TryParseIso(text), text);
    };
    const auto parseSpan = [](const std::string& text) { return Parsed(TimeSpan::TryParse(text), text); };
    CreateInputPair("Start Date", time->_start.ToText(),
                    [=](const std::string& text) { time->_start = parseDate(text); });
    CreateInputPair("End Date", time->_end.ToText(),
                    [=](const std::string& text) { time->_end = parseDate(text); });
    CreateInputPair("Days", DaysOf(time->_activeDays), [=](const std::string& text) {
        // Collected in a local list, so that one unknown name rejects the whole edit instead of
        // storing half of it. Spaces around a name are trimmed.
        std::vector<DayOfWeek> days;
        for (const auto& name : Split(text, ','))
            days.push_back(Parsed(EnumFromName<DayOfWeek>(Trim(name), true), name));
        time->_activeDays = days;
    });
    CreateInputPair("From", time->_from.ToText(),
                    [=](const std::string& text) { time->_from = parseSpan(text); });
    CreateInputPair("To", time->_to.ToText(), [=](const std::string& text) { time->_to = parseSpan(text); });
    // The cast drops parts of a minute: a duration of 90 seconds is 1.5 minutes and is shown as 1.
    CreateInputPair("Duration", std::to_string(int(time->_duration.TotalMinutes())),
                    [=](const std::string& text) {
                        const int minutes = Parsed(ParseInt(text), text);
                        time->_duration = TimeSpan::FromMinutes(minutes);
                        // The number also selects the type: 90 stores 90 minutes and Relative,
                        // while 0 or a negative number gives Absolute.
                        time->_type = minutes > 0 ? ActiveTimeType::Relative : ActiveTimeType::Absolute;
                    });
}

// The type decides what follows the common rows. "npo", in upper or lower case, adds rows about
// progress and the NPO title; another type gets just the type, the count and the TWOPO title.
void NpoOffersDebugUI::Init() {
    OffersDebugUI::Init();
    const auto chain = std::dynamic_pointer_cast<NPO>(_feature);
    CreateValuePair("Type", chain->Type);
    CreateValuePair("Subfeatures Count", std::to_string(chain->TotalChainSteps()));
    const bool isChain = EqualIgnoringCase(chain->Type, "npo");
    if (isChain) {
        CreateValuePair("Is Endless", TextOf(chain->IsEndless));
        if (chain->IsEndless) {
            CreateValuePair("Current Cycle", std::to_string(chain->CurrentCycle));
        } else {
            CreateValuePair("Current Step", std::to_string(chain->CurrentStep));
            CreateValuePair("Total Chain Steps", std::to_string(chain->TotalChainSteps()));
        }
    }
    _label->SetupOfferUI(isChain ? Label::OfferType::NPO : Label::OfferType::TWOPO);
    _label->Toggle(false);
}

// Adds its rows below those of the offer. The SPIN title is set after the base Init, which has
// already chosen OFFER.
void WheelOfferDebugUI::Init() {
    OffersDebugUI::Init();
    const auto wheel = std::dynamic_pointer_cast<Spin>(_feature);
    CreateValuePair("Type", wheel->Type);
    CreateValuePair("Reroll Limit", std::to_string(wheel->RerollLimit));
    CreateValuePair("Reroll Count", std::to_string(wheel->RerollCount()));
    CreateValuePair("Reward Probabilities", Joined(wheel->Probabilities, ", "));
    _label->Toggle(false);
    _label->SetupOfferUI(Label::OfferType::SPIN);
}

// This JSON is put together from three fields only, so the cached data can be seen in the rows but
// not in the title line's text.
void CampaignDebugUI::Init() {
    TeskerLiveDebugUI::Init();
    PopulateValues();
    const Json::Array ids(_campaign->OffersId.begin(), _campaign->OffersId.end());
    _label->Init(
        _campaign->Name,
        Json(Json::Members{{"id", _campaign->Id}, {"name", _campaign->Name}, {"offerIds", ids}}).ToText());
}

void CampaignDebugUI::PopulateValues() {
    CreateValuePair("Id", _campaign->Id);
    CreateValuePair("Name", _campaign->Name);
    CreateValuePair("OffersId", Joined(_campaign->OffersId));
    if (const auto purchase = _campaign->GetCondition<PurchaseConditions>())
        CreateValuePair("Purchase limit", std::to_string(purchase->PurchaseLimit()));
    const CampaignCache& cache = _campaign->GetCachedData();
    CreateValuePair("Cached cd start date", cache.CooldownStartDate.ToIso());
    CreateValuePair("Cached cd duration", std::to_string(cache.CooldownDuration));
    // Each cached feature becomes a complete offer entry of its own under the same root object,
    // built from what ToValidFormat returns.
    for (const auto& feature : cache.Features) {
        // The reference points into the vector, which may move its elements when it grows, so it
        // is used only before the next entry is added.
        auto& entry = _cachedOffers.emplace_back(
            std::make_unique<OffersDebugUI>(_templates, RootObject, feature->ToValidFormat()));
        entry->Init();
    }
}

// Products have a prefab of their own instead of a key and value row. They still pass through
// AddRow, so that the title line and Destroy know them.
void ShopDebugUI::Init() {
    TeskerLiveDebugUI::Init();
    CreateValuePair("ID", _section.Id);
    CreateValuePair("Name", _section.Name);
    CreateValuePair("Position", std::to_string(_section.SectionIndex));
    for (const auto& product : _section.Products) {
        const auto block = Instantiate(_shopProductDebugPrefab, RootObject);
        block->SetProduct(*product);
        AddRow(block->Owner());
    }
    _label->Init(_section.Name, JsonWriter().Write(_section).ToText());
}

}  // namespace ombrik::Tesker
