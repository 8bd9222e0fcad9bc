#include <fmt/format.h>
#include <gmock/gmock.h>

#include "persistence/session/AppleAuthProvider.h"
#include "persistence/session/GooglePlayAuthProvider.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/system/Preferences.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

constexpr std::int64_t Now = 2000000000;

std::string TokenUntil(std::int64_t time) {
    std::string payload = EncodeBase64(fmt::format(R"({{"exp":{},"sub":"??>>","uid":"another"}})", time));
    std::erase(payload, '=');
    std::ranges::replace(payload, '+', '-');
    std::ranges::replace(payload, '/', '_');
    return "head." + payload + ".signature";
}

class AuthProvidersTest : public testing::Test {
protected:
    AuthProvidersTest() {
        Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(Now); });
        server->StartServer();
        Await(tasks::Until([this] { return server->IsUserAuthenticated(); }));
    }
    ~AuthProvidersTest() override { Engine::Reset(); }

    // Sets the answer to all following sign-ins.
    void SignInWith(const AppleCredential& credential) {
        apple->Credential = [this, credential] {
            ++SignIns;
            return Task<AppleCredential>::From(credential);
        };
    }
    void FailWith(AppleErrorCode code) {
        apple->Credential = [this, code] {
            ++SignIns;
            return Task<AppleCredential>::Failed(std::make_exception_ptr(AppleError(code, "no")));
        };
    }

    Ref<NakamaServer> server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    std::shared_ptr<AppleSignIn> apple = std::make_shared<AppleSignIn>();
    std::shared_ptr<PlayGames> google = std::make_shared<PlayGames>();
    int SignIns = 0;
    LogCapture log;
};

TEST_F(AuthProvidersTest, AppleAsksThePlayerOnlyWhenTheStoredTokenIsOver) {
    AppleAuthProvider provider(server, apple);
    EXPECT_EQ(Await(provider.Link()), LinkResult::Fail);  // not supported on this platform
    EXPECT_FALSE(provider.IsLinked());

    struct Case {
        std::int64_t End;
        AppleCredentialState State;
        int SignIns;
    };
    for (const Case& each :
         {Case{Now, AppleCredentialState::Authorized, 0}, Case{Now - 1, AppleCredentialState::Authorized, 1},
          Case{Now, AppleCredentialState::Revoked, 1}, Case{Now, AppleCredentialState::Transferred, 1}}) {
        SignInWith({"user", TokenUntil(Now)});
        provider.SetCredential({"user", TokenUntil(each.End)});
        apple->State = each.State;
        SignIns = 0;
        EXPECT_EQ(Await(provider.EnsureLogin()), AppleSignInStatus::Success);
        EXPECT_EQ(SignIns, each.SignIns) << each.End << NameOf(each.State);
    }
    EXPECT_EQ(Await(provider.Link()), LinkResult::Success);
    EXPECT_TRUE(provider.IsLinked());
    EXPECT_FALSE(Preferences::Has("AppleTokenKey"));  // it is secret, so it isn't stored
}

TEST_F(AuthProvidersTest, AppleOffersTheFullSignInAfterACancelledQuickOne) {
    AppleAuthProvider provider(server, apple);
    FailWith(AppleErrorCode::Canceled);
    EXPECT_EQ(Await(provider.Link()), LinkResult::Cancel);
    EXPECT_EQ(SignIns, 2);
    FailWith(AppleErrorCode::Failed);
    EXPECT_EQ(Await(provider.Link()), LinkResult::Fail);
}

TEST_F(AuthProvidersTest, GoogleLinksWithAFreshCodeAndFindsTheAccountAgain) {
    GooglePlayAuthProvider provider(server, google);
    EXPECT_EQ(Await(provider.Link()), LinkResult::Fail);
    google->IsAuthenticated = true;
    EXPECT_EQ(Await(provider.Link()), LinkResult::Fail);  // there is no authorisation code
    google->Code = "code";
    EXPECT_FALSE(Await(provider.Authenticate()));  // no account has this identity, and none is created
    EXPECT_EQ(Await(provider.Link()), LinkResult::Success);
    EXPECT_EQ(Await(provider.Authenticate())->Session()->UserId, server->UserId());
    EXPECT_TRUE(Await(provider.Unlink()));
    EXPECT_FALSE(provider.IsLinked());

    const auto late = provider.Link();
    server->SwitchAccount(NakamaSession(TokenUntil(Now + 60)));
    EXPECT_EQ(Await(late), LinkResult::Cancel);
    EXPECT_FALSE(provider.IsLinked()) << "the link is that of the account before";
}

// Leads to another account, and then never answers again.
class SilentProvider : public NakamaAuthProvider {
public:
    using NakamaAuthProvider::NakamaAuthProvider;
    Task<LinkResult> Link() override {
        return Task<LinkResult>::From(LinkResult::AnotherAccountAlreadyExists);
    }
    Task<bool> Unlink() override { return Task<bool>::From(false); }
    Task<std::optional<NakamaHttpClient>> Authenticate() override {
        return std::exchange(_isFirst, false) ? Nakama->AuthenticateDevice() : _answer.Task();
    }

private:
    bool _isFirst = true;
    TaskSource<std::optional<NakamaHttpClient>> _answer;
};

// Keeps this account, and spoils the session of the other one, so that the server refuses to merge them.
class SpoilingHandler : public INakamaAccountMergeHandler {
public:
    Task<AccountMergeOption> MergeAccounts(NakamaHttpClient, NakamaHttpClient other) override {
        other.AssignSession(NakamaSession(other.Session()->Token + "spoilt"));
        return Task<AccountMergeOption>::From(AccountMergeOption::KeepCurrent);
    }
    void TakeOther() override {}
};

TEST_F(AuthProvidersTest, ALoginThatNeverAnswersAfterAFailedMergeHoldsNobodyUp) {
    EXPECT_FALSE(Await(LinkProvider(server, std::make_shared<SilentProvider>(server),
                                    std::make_shared<SpoilingHandler>(), "Silent")));
}

}  // namespace
}  // namespace ombrik
