/*
 * Answers the account requests of the local server, from signing in to merging and deleting. Three
 * maps in the state belong together: identities lead from a name to a user id, sessions lead from
 * the hash of a token to a user id, and accounts are kept under that id. A login finds the
 * identity or creates it with an account, then adds a session. Changes go through Change() or
 * ChangeAccount(), and refusals are raised before the first of them.
 */
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <unicode/unistr.h>

#include <algorithm>

#include "platform/data/Base64.h"
#include "platform/system/Device.h"
#include "server_client/local/Answers.h"
#include "server_client/messages/Accounts.h"

namespace ombrik::localServer {
namespace {

struct IdentityKind {
    std::string_view Name;
    std::string_view Member;  // the member of the message that identifies the user
};
// The kind comes from the path and the member from the body: a POST to
// /v2/account/authenticate/google is identified by its "code". A kind that isn't listed is
// refused.
constexpr IdentityKind IdentityKinds[] = {
    {"device", "id"},
    {"email", "email"},
    {"apple", "token"},
    {"google", "code"},
    {"gamecenter", "player_id"},
    {"facebook", "token"},
    {"facebookinstantgame", "signed_player_info"},
};

// The name under which the identity in the request is kept, such as "email:somebody@example.com". Empty when
// the request names nobody.
std::string IdentityIn(const LocalRequest& request) {
    const std::string name = request.Text("kind");
    const auto* kind = std::ranges::find(IdentityKinds, name, &IdentityKind::Name);
    if (kind == std::end(IdentityKinds))
        throw Refusal(GrpcStatusCode::NOT_FOUND, "There is no such kind of identity.");
    const Json* value = request.Body.Find(kind->Member);
    if (!value || value->AsString().empty()) return {};
    // Case folding makes addresses that differ only in upper and lower case one identity, so
    // another spelling doesn't lead to a second account.
    if (name == "email") {
        std::string address;
        icu::UnicodeString::fromUTF8(value->AsString()).foldCase().toUTF8String(address);
        return name + ':' + address;
    }
    // An e-mail address comes with a password. All other identities are secrets themselves, so only their
    // hashes are stored.
    return name + ':' + Sha256Hex(value->AsString());
}

// Slow on purpose, so that guessing does not pay.
std::string HashPassword(const std::string& password, const std::string& salt) {
    unsigned char hash[32];
    const auto* saltBytes = reinterpret_cast<const unsigned char*>(salt.data());
    // With N = 1 << 14 = 16384 and r = 8, scrypt needs 128 * 16384 * 8 bytes, or 16 MiB, for a
    // hash. These numbers aren't stored beside the hash: after a change to them, passwords kept
    // earlier no longer match.
    const bool isHashed = EVP_PBE_scrypt(password.data(), password.size(), saltBytes, salt.size(), 1 << 14, 8,
                                         1, 0, hash, sizeof(hash));
    OPENSSL_thread_stop();  // gives back what the library keeps for this thread, which outlives it
    if (!isHashed) throw Error("The password could not be hashed.");
    return EncodeBase64({reinterpret_cast<const char*>(hash), sizeof(hash)});
}

// Creates an identity of that user, with the password in the request.
ServerIdentity NewIdentity(const LocalRequest& request, const std::string& userId) {
    // Other kinds get neither salt nor hash, and the empty hash later tells CheckPassword that
    // there is no password to compare.
    if (request.Text("kind") != "email") return {userId};
    const Json* password = request.Body.Find("password");
    if (!password || password->AsString().empty()) {
        throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "The password is empty.");
    }
    // A new salt for each identity gives equal passwords different hashes. CheckPassword needs the
    // same salt again, so it is kept.
    const std::string salt = Device::NewUuid();
    return {userId, salt, HashPassword(password->AsString(), salt)};
}

// Hashes the given password with the kept salt and compares the results. For kinds without a
// password, finding the identity was the proof already, because its name contains the hash of the
// secret.
void CheckPassword(const LocalRequest& request, const ServerIdentity& identity) {
    if (identity.PasswordHash.empty()) return;
    const Json* password = request.Body.Find("password");
    if (!password || HashPassword(password->AsString(), identity.Salt) != identity.PasswordHash) {
        throw Refusal(GrpcStatusCode::UNAUTHENTICATED, "The password is wrong.");
    }
}

Json NewSession(LocalRequest& request, const std::string& userId, bool isNewAccount) {
    auto& sessions = request.Change().Sessions;
    // Sessions that have ended are cleared whenever a new one begins, so they don't pile up in the
    // state file. Their end is measured by the device's clock and not by request.Now, which may
    // follow a different game time.
    std::erase_if(sessions, [&](const auto& entry) { return entry.second.ExpireTime <= request.OnDevice; });

    const ServerSession session{userId, request.OnDevice + request.World.SessionLength};
    // The client reads the user and the end from the token, so its middle part is plain JSON in
    // Base64, without the padding.
    std::string payload = EncodeBase64(
        Json(Json::Members{{"exp", session.ExpireTime.ToUnixSeconds()}, {"uid", userId}}).ToText());
    std::erase(payload, '=');
    // The token is only accepted because of its last part, which nobody can guess.
    const std::string token = "local." + payload + '.' + Device::NewUuid();
    // Just the hash is stored, so the state file doesn't contain the token itself.
    sessions[Sha256Hex(token)] = session;
    return ToAnswer(Session{isNewAccount, token, "", userId});
}

Account DescribeAccount(const LocalRequest& request) {
    const ServerAccount& kept = request.Account();
    Account account;
    account.User.emplace();
    account.User->Id = request.UserId;
    account.User->TeskerIds = kept.TeskerIds;
    account.User->DisplayName = kept.Profile.DisplayName;
    account.User->AvatarUrl = kept.Profile.AvatarURL;
    account.User->CreateTime = kept.CreateTime.ToIso();
    // The account doesn't hold the address. It is taken from the name of the identity, behind the
    // 6 characters of "email:", and so comes in its case-folded form.
    for (const auto& [name, identity] : request.State.Identities) {
        if (identity.UserId == request.UserId && name.starts_with("email:")) account.Email = name.substr(6);
    }
    return account;
}

Json DescribeTeskerIds(const LocalRequest& request) {
    TeskerAccount answer{.Account = DescribeAccount(request)};
    for (const std::string& id : request.Account().TeskerIds) answer.TeskerIds.push_back({id});
    return ToAnswer(answer);
}

// Empty and known ids are skipped, so logging in again with the same id, or merging accounts that
// share one, adds no duplicate.
void AddTeskerId(ServerAccount& account, const std::string& id) {
    if (!id.empty() && std::ranges::count(account.TeskerIds, id) == 0) account.TeskerIds.push_back(id);
}

// Identities and sessions must go together with the account: LogIn looks up the account of an
// identity with at(), which raises an error if there is none.
void DropAccount(ServerState& state, const std::string& userId) {
    const auto isTheirs = [&](const auto& entry) { return entry.second.UserId == userId; };
    std::erase_if(state.Identities, isTheirs);
    std::erase_if(state.Sessions, isTheirs);
    state.Accounts.erase(userId);
}

}  // namespace

Json LogIn(LocalRequest& request) {
    const std::string name = IdentityIn(request);
    if (name.empty()) throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "The identity is empty.");

    const auto found = request.State.Identities.find(name);
    if (found != request.State.Identities.end()) {
        CheckPassword(request, found->second);
        const std::string userId = found->second.UserId;
        AddTeskerId(request.Change().Accounts.at(userId), request.Text("tesker_id"));
        return NewSession(request, userId, false);
    }
    // Without a "create" parameter an unknown identity gets a new account.
    if (request.Text("create", "true") != "true") {
        throw Refusal(GrpcStatusCode::NOT_FOUND, "No account has this identity.");
    }
    const std::string userId = Device::NewUuid();
    // Comes before the first Change(), so an empty password is refused without leaving an account
    // behind.
    const ServerIdentity identity = NewIdentity(request, userId);
    // ListFeatureInstances compares with this time: instances that were over before the account
    // existed aren't listed.
    ServerAccount account{.CreateTime = request.Now};
    account.Profile.UserId = userId;
    AddTeskerId(account, request.Text("tesker_id"));
    request.Change().Accounts[userId] = std::move(account);
    request.Change().Identities[name] = identity;
    return NewSession(request, userId, true);
}

// The user is found by the token in the body, as this route asks for the server key and sets no
// UserId. The earlier session isn't removed here.
Json RefreshSession(LocalRequest& request) {
    const std::string userId = request.UserOfToken(request.Read<SessionRefreshRequest>().Token.value_or(""));
    if (userId.empty()) throw Refusal(GrpcStatusCode::UNAUTHENTICATED, "The session is over.");
    return NewSession(request, userId, false);
}

Json LinkIdentity(LocalRequest& request) {
    const std::string name = IdentityIn(request);
    if (name.empty()) throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "The identity is empty.");
    const auto found = request.State.Identities.find(name);
    // Linking an identity that the account already has is allowed and replaces it; with an e-mail
    // address that sets a new password.
    if (found != request.State.Identities.end() && found->second.UserId != request.UserId) {
        throw Refusal(GrpcStatusCode::ALREADY_EXISTS, "The identity belongs to another account.");
    }
    const ServerIdentity identity = NewIdentity(request, request.UserId);
    request.Change().Identities[name] = identity;
    return {Json::Members()};
}

// Without a name, all identities of that kind are unlinked.
Json UnlinkIdentity(LocalRequest& request) {
    const std::string name = IdentityIn(request);
    // The colon matters: "facebook:" doesn't match names that begin with "facebookinstantgame:".
    const std::string kind = request.Text("kind") + ':';
    const auto goes = [&](const auto& entry) {
        return entry.second.UserId == request.UserId &&
               (name.empty() ? entry.first.starts_with(kind) : entry.first == name);
    };
    const auto stays = [&](const auto& entry) {
        return entry.second.UserId == request.UserId && !goes(entry);
    };
    // An account with a "device:" and an "email:" identity may lose either, because the other
    // stays. If nothing would stay, the request is refused before anything is erased.
    if (std::ranges::none_of(request.State.Identities, stays)) {
        throw Refusal(GrpcStatusCode::FAILED_PRECONDITION, "Nobody could sign in to the account any more.");
    }
    std::erase_if(request.Change().Identities, goes);
    return {Json::Members()};
}

Json GetAccount(LocalRequest& request) { return ToAnswer(DescribeAccount(request)); }

Json UpdateAccount(LocalRequest& request) {
    const auto message = request.Read<UpdateAccountRequest>();
    if (message.DisplayName && !IsGoodName(*message.DisplayName)) {
        throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "That is no name for a player.");
    }
    PlayerData& profile = request.ChangeAccount().Profile;
    if (message.DisplayName) profile.DisplayName = message.DisplayName;
    if (message.AvatarUrl) profile.AvatarURL = message.AvatarUrl;
    return {Json::Members()};
}

Json DeleteAccount(LocalRequest& request) {
    DropAccount(request.Change(), request.UserId);
    return {Json::Members()};
}

// The remaining account keeps its data and gets the identities of the other one.
Json MergeAccount(LocalRequest& request) {
    const std::string other =
        request.UserOfToken(request.Read<MergeAccountRequest>().FromAccountSessionToken.value_or(""));
    if (other.empty())
        throw Refusal(GrpcStatusCode::INVALID_ARGUMENT, "The other account's session is over.");
    // Merging an account with itself must not get past this, because DropAccount would delete it.
    if (other != request.UserId) {
        // Has to happen before DropAccount, which erases the identities that still name the other
        // user. The other account's profile, scores and objects aren't copied and go with it.
        for (auto& [name, identity] : request.Change().Identities) {
            if (identity.UserId == other) identity.UserId = request.UserId;
        }
        for (const std::string& id : request.State.Accounts.at(other).TeskerIds)
            AddTeskerId(request.ChangeAccount(), id);
        DropAccount(request.Change(), other);
    }
    return ToAnswer(MergeAccountResponse{DescribeAccount(request)});
}

Json AssociateTeskerId(LocalRequest& request) {
    AddTeskerId(request.ChangeAccount(), request.Text("id"));
    return DescribeTeskerIds(request);
}

Json UnlinkTeskerId(LocalRequest& request) {
    // An id that isn't in the list is no error; the answer shows the list as it stands now.
    std::erase(request.ChangeAccount().TeskerIds, request.Text("id"));
    return DescribeTeskerIds(request);
}

}  // namespace ombrik::localServer
