/*
 * Declares the plain records for linking, updating, merging and deleting an account, without logic
 * of their own. User is nested in Account, and Account in the answers MergeAccountResponse and
 * TeskerAccount. AccountDevice and AccountFacebook are shared with the sign-in messages. A member
 * added here also needs its entry in the DESCRIBE list of the .cpp file, which holds the JSON
 * names.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

// The account of the signed-in player, and the identities that are linked to it.

struct LinkEmailRequestCodeRequest {
    DESCRIBED_RECORD(LinkEmailRequestCodeRequest)
    std::optional<std::string> Email;
};

// Repeats the address of LinkEmailRequestCodeRequest, since no other member connects the two
// steps.
struct LinkEmailVerifyCodeRequest {
    DESCRIBED_RECORD(LinkEmailVerifyCodeRequest)
    std::optional<std::string> Email;
    std::optional<std::string> Code;
};

struct LinkFacebookRequest {
    DESCRIBED_RECORD(LinkFacebookRequest)
    std::optional<AccountFacebook> Account;
    std::optional<bool> Sync;
};

struct User {
    DESCRIBED_RECORD(User)
    std::vector<std::string> DeviceIds;
    // Plain texts, which give ["a"]. TeskerAccount uses the same JSON name for records, which give
    // [{"id":"a"}].
    std::vector<std::string> TeskerIds;
    std::optional<std::string> Id;
    std::optional<std::string> DisplayName;
    std::optional<std::string> AvatarUrl;
    std::optional<std::string> FacebookId;
    std::optional<std::string> GoogleId;
    std::optional<std::string> GamecenterId;
    std::optional<std::string> SteamId;
    // Text, whereas ServerAccount holds its CreateTime as a DateTime, so going from one to the
    // other takes a conversion.
    std::optional<std::string> CreateTime;
    std::optional<std::string> UpdateTime;
    std::optional<std::string> FacebookInstantGameId;
    std::optional<std::string> AppleId;
};

// The member User has the name of its type, so the type is written as ombrik::User; unqualified,
// the name would change its meaning within the struct.
struct Account {
    DESCRIBED_RECORD(Account)
    std::optional<ombrik::User> User;
    std::vector<AccountDevice> Devices;
    std::optional<std::string> Email;
    std::optional<std::string> VerifyTime;
    std::optional<std::string> DisableTime;
};

// A member that is none is left out, so a new name alone gives {"display_name":"X"} without an
// avatar; an empty text is sent as a value.
struct UpdateAccountRequest {
    DESCRIBED_RECORD(UpdateAccountRequest)
    std::optional<std::string> DisplayName;
    std::optional<std::string> AvatarUrl;
};

struct DeleteAccountRequest {
    DESCRIBED_RECORD(DeleteAccountRequest)
};

struct DeleteAccountResponse {
    DESCRIBED_RECORD(DeleteAccountResponse)
};

// Merges the other account into the one that sends this request.
struct MergeAccountRequest {
    DESCRIBED_RECORD(MergeAccountRequest)
    std::optional<std::string> FromAccountSessionToken;
};

struct MergeAccountResponse {
    DESCRIBED_RECORD(MergeAccountResponse)
    std::optional<ombrik::Account> Account;
};

// An id that the publisher gives to an installation of the game.
struct TeskerId {
    DESCRIBED_RECORD(TeskerId)
    std::optional<std::string> Id;
};

struct TeskerAccount {
    DESCRIBED_RECORD(TeskerAccount)
    std::optional<ombrik::Account> Account;
    std::vector<TeskerId> TeskerIds;
};

struct ImportFacebookFriendsRequest {
    DESCRIBED_RECORD(ImportFacebookFriendsRequest)
    std::optional<AccountFacebook> Account;
    std::optional<bool> Reset;
};

struct CreateAccountTemplateDebugReq {
    DESCRIBED_RECORD(CreateAccountTemplateDebugReq)
    std::optional<std::string> TemplateName;
    std::optional<std::string> UserId;
};

// RestoreAccountTemplateDebugReq asks for this id, not for the TemplateName, so the answer has to
// be kept for a later restore.
struct CreateAccountTemplateDebugResp {
    DESCRIBED_RECORD(CreateAccountTemplateDebugResp)
    std::optional<std::string> TemplateId;
};

struct RestoreAccountTemplateDebugReq {
    DESCRIBED_RECORD(RestoreAccountTemplateDebugReq)
    std::optional<std::string> TemplateId;
    std::optional<std::string> DestinationUserId;
};

struct RestoreAccountTemplateDebugResp {
    DESCRIBED_RECORD(RestoreAccountTemplateDebugResp)
};

}  // namespace ombrik
