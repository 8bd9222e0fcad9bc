/*
 * Ties the records of the service's answer to their JSON keys and decides which class an offer or
 * a price becomes. The reader gets ChooseClass through OfferReadOptions and asks it for the class,
 * which depends on the "type" property in the JSON. The answer that comes with the game is only
 * loaded as text here.
 */
#include "liveops/offers/FeaturesConfig.h"

#include "liveops/offers/OfferJson.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik::Tesker {

// Each pair joins a member to its key in the JSON. The keys belong to the service's format, so
// renaming a member must leave its text as it is. Config in FeaturesConfig is listed under two
// keys, and either can fill it.
DESCRIBE(ServerFeature, (OfferConditions, "offerConditions"), (Id, "id"), (Name, "name"),
         (TechName, "techName"), (Triggers, "triggers"), (Multiplier, "multiplier"), (Campaign, "campaign"),
         (ShowCountdown, "showCountdown"), (BadgeIcon, "badgeIcon"), (DisplayMenuBadge, "displayMenuBadge"),
         (OfferImage, "offerImage"), (Title, "title"), (ShowBadgeCountdown, "showBadgeCountdown"),
         (HighlightTexts, "highlightTexts"), (Type, "type"))
DESCRIBE(ServerOffer, (Reward, "reward"), (Price, "price"))
DESCRIBE(ServerNPO, (Features, "Features"), (OnePurchaseOnly, "onePurchaseOnly"), (IsChained, "isChained"),
         (IsEndless, "isEndless"), (BuyAllPrice, "buyAllPrice"))
DESCRIBE(ServerSpin, (Probabilities, "probabilities"), (Rewards, "rewards"), (SpinType, "spinType"),
         (SpinPrice, "spinPrice"), (RerollPrice, "rerollPrice"), (RerollLimit, "rerollLimit"))
DESCRIBE(ServerSpinSet, (Features, "Features"))
DESCRIBE(ServerCampaign, (Id, "id"), (Name, "name"), (OfferIds, "offerIds"),
         (CampaignConditions, "campaignConditions"))
DESCRIBE(TeskerConfig, ConfigurationId, SegmentIds, AbTestIds, CohortIds, CohortNames, TreatmentIds,
         VersionNumber)
DESCRIBE(NonConsumableProductToItems, (Ios, "ios"), (Android, "android"))
DESCRIBE(FeaturesConfig, (Items, "items"), (Offers, "offers"), (Config, "Tesker_Config"), (Config, "config"),
         (Campaigns, "campaigns"), (NonConsumableProductToItems, "nonConsumableProductToItems"))
DESCRIBE(ItemConfig, (Id, "id"), (Name, "name"), (Description, "description"), (Sprite, "offerImage"),
         (Type, "type"))
DESCRIBE(OffersConfigSO, _items, _offers, _config, _campaigns, _nonConsumableProductToItems)

void OffersConfigSO::OnLoaded() { _offersConfig = Assets::ReadText(Path() + ".json"); }

namespace {

// Holds a function instead of the type itself, so that the tables can be constexpr and a type is
// asked for only when its name matches.
struct Kind {
    std::string_view Name;
    const ombrik::Type& (*Class)();
};

// The kinds with several features share one record, so a new kind of that sort needs only a line
// here.
constexpr Kind FeatureKinds[] = {
    {"1PO", ServerOffer::StaticType}, {"2PO", ServerNPO::StaticType},
    {"3PO", ServerNPO::StaticType},   {"NPO", ServerNPO::StaticType},
    {"SPIN", ServerSpin::StaticType}, {"SPIN_SET", ServerSpinSet::StaticType},
};
constexpr Kind PriceKinds[] = {
    {"IAP", RealCurrencyPrice::StaticType},
    {"VIRTUAL_CURRENCY", VirtualCurrencyPrice::StaticType},
    {"REWARD_VIDEO", RewardedVideoPrice::StaticType},
    {"FREE", FreePrice::StaticType},
};

// Features and prices are declared by their abstract base, which can't be created, so their class
// must come from the JSON. All other types are read as declared.
const ombrik::Type* ChooseClass(const Json& json, const ombrik::Type* declared, JsonReader& reader) {
    const bool isFeature = declared->Is(ServerFeature::StaticType());
    if (!isFeature && !declared->Is(IPrice::StaticType())) return declared;
    const Json* type = json.Find("type");
    // The code below relies on Fail not returning: type is used without another check, and find
    // has no return value after its own call.
    if (!type) reader.Fail("Missing type property");
    // A type that is not a string is turned into text, so that the error can still name it.
    const std::string name = type->IsString() ? type->AsString() : type->ToText();
    const auto find = [&](const auto& kinds) -> const ombrik::Type* {
        for (const Kind& kind : kinds) {
            // Compared exactly, so "npo" is refused although the options ignore case.
            if (kind.Name == name) return &kind.Class();
        }
        // Must live until Fail is called, so that the error is reported at the "type" property.
        const JsonReader::Place place(reader, "type");
        reader.Fail((isFeature ? "Feature Type " : "Price Type ") + name + " unexpected.");
    };
    return isFeature ? find(FeatureKinds) : find(PriceKinds);
}

}  // namespace

JsonReadOptions OfferReadOptions() {
    return {.IgnoreCase = true, .SkipNull = true, .ChooseClass = ChooseClass};
}

}  // namespace ombrik::Tesker
