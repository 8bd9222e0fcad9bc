/*
 * Keeps saved live features that the running program has no type for. On reading, such entries are
 * set aside as raw JSON in a placeholder; on writing, that JSON goes back under the same id, so a
 * load and save doesn't lose them. The placeholder reports no pending rewards and refuses to
 * terminate.
 */
#include "commerce/offers/LiveFeatureSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LiveFeatureSave)

namespace {

class UnknownFeatureSave : public LiveFeatureSave {
    DESCRIBED_CLASS(UnknownFeatureSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return {}; }
    TransactionLocation Location() const override { return {}; }
    bool CanTerminate(DateTime) const override { return false; }

    Json Saved;
};
DESCRIBE(UnknownFeatureSave, Saved)

bool IsUnknown(const Json& save) {
    // An entry without "$type" goes to the normal reader. One whose "$type" isn't a string, or
    // names no registered type, is kept raw.
    const Json* type = save.Find("$type");
    return type && !(type->IsString() && Type::Find(type->AsString()));
}

}  // namespace

class LiveFeatureSaveMapType : public valueTypes::MapOf<LiveFeatureSaveMap> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (!json.IsObject()) return MapOf::Read(value, json, reader);
        Json::Members known, unknown;
        for (const auto& entry : json.AsObject())
            (IsUnknown(entry.second) ? unknown : known).push_back(entry);
        MapOf::Read(value, Json(std::move(known)), reader);
        for (auto& [id, saved] : unknown) {
            const auto save = std::make_shared<UnknownFeatureSave>();
            save->Saved = std::move(saved);
            (*static_cast<LiveFeatureSaveMap*>(value))[id] = save;
        }
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        // The base writes the placeholders in their own form too, so the saved JSON has to be set
        // after it.
        Json json = MapOf::Write(value, writer);
        for (const auto& [id, save] : *static_cast<const LiveFeatureSaveMap*>(value)) {
            if (const auto* unknown = dynamic_cast<const UnknownFeatureSave*>(save.get()))
                json.Set(id, unknown->Saved);
        }
        return json;
    }
};

DESCRIBE(LiveOpsSave, LiveFeatureSaves)

}  // namespace ombrik
