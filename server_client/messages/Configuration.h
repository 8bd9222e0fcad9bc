/*
 * Declares the records for three exchanges: getting and setting configuration documents by id,
 * asking what is known about a user's client, and checking whether a client should update.
 * Requests and answers are separate types, even where their members are equal, as with
 * SetPlaxonConfigReq and its answer. Platforms are an enumeration in the update checks, but free
 * text in the client attributes.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Configuration documents, what the server knows about clients, and its advice to update.

DESCRIBED_ENUM(UpdateCheckAction, FORCE, RECOMMEND, NONE)

DESCRIBED_ENUM(UpdateCheckPlatform, ANDROID, IOS)

struct GetPlaxonConfigReq {
    DESCRIBED_RECORD(GetPlaxonConfigReq)
    std::optional<std::string> ConfigId;
    std::optional<std::string> FeatureId;
};

struct GetPlaxonConfigResp {
    DESCRIBED_RECORD(GetPlaxonConfigResp)
    std::optional<std::string> ConfigId;
    // Remains text when the message is read, so parsing the document is a second step with errors
    // of its own.
    std::optional<std::string> ConfigJson;
};

struct SetPlaxonConfigReq {
    DESCRIBED_RECORD(SetPlaxonConfigReq)
    std::optional<std::string> ConfigId;
    std::optional<std::string> ConfigJson;
};

struct SetPlaxonConfigResp {
    DESCRIBED_RECORD(SetPlaxonConfigResp)
    std::optional<std::string> ConfigId;
    std::optional<std::string> ConfigJson;
};

struct GetUserClientAttributesReq {
    DESCRIBED_RECORD(GetUserClientAttributesReq)
    std::optional<std::string> UserId;
};

struct ClientPlatform {
    DESCRIBED_RECORD(ClientPlatform)
    std::optional<std::string> Platform;
    // 64 bits, since seconds counted from 1970 outgrow a 32-bit int at 2147483647, in 2038.
    std::int64_t UpdatedUnix = 0;
};

struct ClientVersion {
    DESCRIBED_RECORD(ClientVersion)
    std::optional<std::string> Version;
    std::int64_t UpdatedUnix = 0;
};

// Both parts are optional and have a time of their own, so one can be known, or newer, without the
// other.
struct ClientAttributes {
    DESCRIBED_RECORD(ClientAttributes)
    std::optional<ClientPlatform> Platform;
    std::optional<ClientVersion> Version;
};

// The type needs its ombrik:: because the member ClientAttributes takes over the name within this
// struct.
struct GetUserClientAttributesResp {
    DESCRIBED_RECORD(GetUserClientAttributesResp)
    std::optional<ombrik::ClientAttributes> ClientAttributes;
    std::optional<std::string> UserId;
};

struct GetCompetitiveEventsMinVersionReq {
    DESCRIBED_RECORD(GetCompetitiveEventsMinVersionReq)
};

// Both members are versions as text, not flags. Versions have to be compared part by part: as
// plain text "1.10.0" would sort before "1.9.0".
struct GetCompetitiveEventsMinVersionResp {
    DESCRIBED_RECORD(GetCompetitiveEventsMinVersionResp)
    std::optional<std::string> MinVersionFeatureEnabled;
    std::optional<std::string> MinVersionToJoin;
};

struct ResetCompetitiveEventsMinVersionReq {
    DESCRIBED_RECORD(ResetCompetitiveEventsMinVersionReq)
};

struct UpdateCheckRuleRequest {
    DESCRIBED_RECORD(UpdateCheckRuleRequest)
    UpdateCheckPlatform Platform = UpdateCheckPlatform::ANDROID;
    std::optional<std::string> VersionStart;
    std::optional<std::string> VersionEnd;
    // Platform and Action always hold a value, so a rule that sets neither is one for ANDROID with
    // FORCE.
    UpdateCheckAction Action = UpdateCheckAction::FORCE;
};

struct UpdateCheckRequest {
    DESCRIBED_RECORD(UpdateCheckRequest)
    UpdateCheckPlatform Platform = UpdateCheckPlatform::ANDROID;
    std::optional<std::string> CurrentVersion;
};

struct UpdateCheckResponse {
    DESCRIBED_RECORD(UpdateCheckResponse)
    std::optional<std::string> UpdateUrl;
    // FORCE stands until something else is assigned; an answer without advice has to say NONE.
    UpdateCheckAction Action = UpdateCheckAction::FORCE;
};

struct BoolValue {
    DESCRIBED_RECORD(BoolValue)
    bool Value = false;
};

struct ResetCompetitiveEventsMinVersionResp {
    DESCRIBED_RECORD(ResetCompetitiveEventsMinVersionResp)
};

}  // namespace ombrik
