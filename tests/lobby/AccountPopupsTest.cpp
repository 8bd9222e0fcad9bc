/*
 * Checks the lobby's popups about accounts by opening them as the game does, letting frames pass,
 * and reading their texts or the answer they give. The choice between two saves reports through a
 * callback, whose first answer the fixture keeps for the test. The login, the copied id and the
 * wait popup are observed on the screen alone, the last two with game time standing still.
 */
#include "common/names/ItemNames.h"
#include "framework/popups/ProcessingPopup.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "lobby/settings/CloudSettingsUI.h"
#include "lobby/settings/EmailLoginPopup.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/TextInput.h"
#include "start/OmbrikDataConfigurator.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class AccountPopupsTest : public GameTest {
protected:
    Ref<CloudSaveAccountResolutionPopup> Ask(const ServerRecords& other) {
        // Each question gets its own place for the answer, shared with its callback. A late call
        // from an earlier popup therefore cannot change the answer to the current one.
        const auto first = answer = std::make_shared<std::optional<AccountMergeOption>>();
        // value_or keeps what was said first: if KeepOther is followed by Cancel, the answer stays
        // KeepOther.
        OmbrikDataConfigurator().OpenCloudSaveSelectAccountPopUp(
            other, [first](AccountMergeOption option) { *first = first->value_or(option); });
        Engine::Step(0.1);
        // Null if the question was settled without asking.
        return Popup::TryGetActive<CloudSaveAccountResolutionPopup>();
    }
    static std::vector<std::string> AmountsOf(const CloudSaveAccountResolutionPopup& popup,
                                              const char* account) {
        std::vector<std::string> amounts;
        for (const auto& row : popup.Owner()->Find(account)->GetComponentsInChildren<CloudItemVisual>())
            amounts.push_back(row->Owner()->GetComponentInChildren<Text>()->GetText());
        return amounts;
    }

    // The name of the account that is listed first, which is how the popup shows its preference.
    static std::string First(const CloudSaveAccountResolutionPopup& popup) {
        return popup.Owner()->FindBelow("Accounts")->Children().front()->Name();
    }

    std::shared_ptr<std::optional<AccountMergeOption>> answer;  // the first answer
};

TEST_F(AccountPopupsTest, TheChoiceShowsGemsAndCoinsOfBothAccounts) {
    GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount = 999999999;
    GetData<CurrencySave>()->GetOrCreateData(ItemNames::BlueCoins).Amount = 7;
    GetData<CurrencySave>()->Save();
    ServerRecords other;
    EXPECT_FALSE(Ask(other)) << "he has won no level here";
    // An empty optional equals no option, so this also proves that the callback was called.
    EXPECT_EQ(*answer, AccountMergeOption::KeepOther);
    GetData<GameParams>()->AnalyticsTracking = 1;
    auto popup = Ask(other);
    EXPECT_THAT(AmountsOf(*popup, "Window/Body/Content/Accounts/Current"),
                testing::ElementsAre("999999999", "7"));
    // The other account has no records yet, and missing ones count as 0 instead of failing.
    EXPECT_THAT(AmountsOf(*popup, "Window/Body/Content/Accounts/Other"), testing::ElementsAre("0", "0"));
    EXPECT_EQ(First(*popup), "Current");
    popup->Close();
    EXPECT_EQ(*answer, AccountMergeOption::Cancel);

    auto save = std::make_unique<CurrencySave>();
    save->Currencies[ItemNames::Diamonds].Amount = 1250;
    other.push_back(std::move(save));
    auto progress = std::make_unique<GameParams>();
    // Here 3 stands against 1, while the diamonds are 1250 against 999999999, so an order by
    // wealth would put "Current" first.
    progress->AnalyticsTracking = 3;  // who has come further counts more than who is richer
    other.push_back(std::move(progress));
    popup = Ask(other);
    EXPECT_EQ(First(*popup), "Other");
    const char* otherAccount = "Window/Body/Content/Accounts/Other";
    EXPECT_THAT(AmountsOf(*popup, otherAccount), testing::ElementsAre("1250", "0"));
    EventSystem::Click(popup->Owner()->Find(std::string(otherAccount) + "/Keep"));
    EXPECT_EQ(*answer, AccountMergeOption::KeepOther);
    // A closed popup may already be destroyed, so the reference is tested before it is asked.
    EXPECT_FALSE(popup && popup->IsOpen());
}

TEST_F(AccountPopupsTest, TheEmailLoginLeadsFromFieldToFieldAndKeepsTheAddress) {
    const auto settings = Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"));
    const auto open = [&] {
        settings->OnLoginButtonClicked(ELoginType::Email);
        Engine::Step(0.1);
        return Popup::TryGetActive<EmailLoginPopup>();
    };
    // Gives the script a full second, since its keys are worked off while frames pass.
    const auto type = [](const char* script) {
        Input::RunScript(script);
        for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    };
    auto popup = open();
    // Captures the variable popup by reference, so after the second open() it searches the new
    // popup.
    const auto find = [&](const char* name) { return popup->Owner()->FindBelow(name); };
    // Nothing is clicked first: Tab alone must reach the address and then the password. The blank
    // in the address brings up the hint and keeps the popup open.
    type("key Tab\ntype a b@c.de\nkey Tab\ntype secret77");
    EXPECT_TRUE(find("Blanks")->IsActive());
    EventSystem::Click(find("ConfirmButton"));
    ASSERT_TRUE(popup && popup->IsOpen());

    find("Email")->GetComponent<TextInput>()->SetText("ab@c.ab@c.dede");  // typed into the one from before
    Engine::Step(0.1);
    EventSystem::Click(find("ConfirmButton"));
    ASSERT_TRUE(popup && popup->IsOpen());
    find("Email")->GetComponent<TextInput>()->SetText("ab@c.de");
    Engine::Step(0.1);
    EXPECT_FALSE(find("Blanks")->IsActive());
    // The password is still the one typed at the start, so the two refusals before were due to the
    // address alone.
    EventSystem::Click(find("ConfirmButton"));
    EXPECT_FALSE(popup && popup->IsOpen());
    popup = open();
    EXPECT_EQ(find("Email")->GetComponent<TextInput>()->GetText(), "ab@c.de");
    // Only the address is remembered for the next login.
    EXPECT_EQ(find("Password")->GetComponent<TextInput>()->GetText(), "");
}

TEST_F(AccountPopupsTest, ThatTheIdWasCopiedIsSaidForAMomentEachTime) {
    const auto settings = Instantiate(Assets::Load<CloudSettingsUI>("lobby/CloudSettings"));
    const auto word = settings->Owner()->FindBelow("CopiedText");
    settings->Init();
    Clock::SetTimeScale(0);  // the settings pause the game
    // The second press shows that the word comes back after it has faded.
    for (int press = 0; press < 2; ++press) {
        settings->CopyTeskerID();
        // One second after the press the word is fully visible, and after another second it is
        // gone. Both must happen although game time stands still.
        for (const float alpha : {1, 0}) {
            for (int i = 0; i < 10; ++i) Engine::Step(0.1);
            EXPECT_EQ(word->GetComponent<CanvasGroup>()->Alpha(), alpha) << press;
        }
    }
    // Init runs each time the settings open and has to hide the word.
    settings->Init();
    EXPECT_FALSE(word->IsActive()) << "it would be said again when the settings open";
}

TEST_F(AccountPopupsTest, TheOneThatAsksForPatienceGoesByItself) {
    Clock::SetTimeScale(0);
    ProcessingPopup::Show(8);
    // After 7.9 of the 8 seconds it is still there. The three further frames reach 8.2, which
    // leaves room for rounding in the summed steps. Game time stands still, so the popup must
    // count real time.
    for (int i = 0; i < 79; ++i) Engine::Step(0.1);
    EXPECT_TRUE(Popup::TryGetActive<ProcessingPopup>());
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_FALSE(Popup::TryGetActive<ProcessingPopup>());
}

}  // namespace
}  // namespace ombrik
