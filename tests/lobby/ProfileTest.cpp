#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/profile/LeaderboardPopup.h"
#include "lobby/profile/PlayerProfilePopup.h"
#include "lobby/profile/PlayerProfileService.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/TextInput.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class ProfileTest : public GameTest {
protected:
    static const std::optional<PlayerData>& Profile() {
        return NakamaManager::Instance()->PlayerProfileManager()->PlayerProfile();
    }
    template <class T>
    static Ref<T> Open(std::function<void(T&)> onOpen) {
        Popup::New<T>().OnOpen(std::move(onOpen));
        StepUntil([] { return bool(Popup::TryGetActive<T>()); });
        return Popup::TryGetActive<T>();
    }
};

TEST_F(ProfileTest, ANewGearBringsItsAvatar) {
    const auto save = GetData<PlayerProfileSave>();
    ASSERT_TRUE(StepUntil([&] { return save->hasCompletedInitialSync; }));
    const std::string id = PlayerProfileItemSO::AvatarIdOf(ItemNames::GearAnubis);
    EXPECT_FALSE(save->IsItemUnlocked(id, PlayerProfileItemType::Avatar));
    GetItemService()->Reward().Claim(ItemNames::GearAnubis, 1, TransactionLocation::Packs);
    EXPECT_TRUE(save->IsItemUnseen(id, PlayerProfileItemType::Avatar));
    EXPECT_TRUE(GetPlayerProfileService()->Config->GetAvatarById(id)->Icon);
}

TEST_F(ProfileTest, NamesAreCheckedBeforeTheyAreSent) {
    ASSERT_TRUE(StepUntil([] { return Profile().has_value(); }));
    const auto popup =
        Open<PlayerProfilePopup>([](PlayerProfilePopup& opened) { opened.Initialize(*Profile()); });
    for (const char* good : {"Ada", "Zoë_42", "ゲーマー", "Ｚａｈｎｒａｄ", "sixteen_letters_"})
        EXPECT_EQ(popup->ValidateUsername(good), "") << good;
    for (const char* bad : {"ab", "seventeen_letters", "a b c", "semi;colon", "sh1thead", "Nazi_1"})
        EXPECT_NE(popup->ValidateUsername(bad), "") << bad;

    const auto field = popup->Owner()->GetComponentInChildren<TextInput>();
    field->SetText("Gearwright");
    field->EndEdit.Raise("Gearwright");
    int frames = 0;  // that the server takes to answer
    StepUntil([&] { return ++frames > 60; });
    EXPECT_EQ(Profile()->DisplayName, "Gearwright");
    field->SetText("no name");
    field->EndEdit.Raise("no name");
    EXPECT_EQ(field->GetText(), "Gearwright");
}

// Fails at first, as a bad net does.
class Players : public ILeaderboardItemsProvider {
public:
    Task<std::vector<PlayerData>> GetPlayerDataAsync() override {
        if (++Asked == 1) throw Error("no net");
        PlayerData player;
        player.DisplayName = "Nadia";
        co_return std::vector{player};
    }
    Task<PlayerData> GetLocalPlayerDataAsync() override {
        throw Error("not ranked");
        co_return PlayerData();
    }
    int Asked = 0;
};

TEST_F(ProfileTest, TheLeaderboardTriesAgainUntilItIsClosed) {
    const auto players = std::make_shared<Players>();
    const auto list = [](const LeaderboardPopup& popup) { return popup.Owner()->FindBelow("List"); };
    auto popup = Open<LeaderboardPopup>(
        [&](LeaderboardPopup& opened) { LeaderboardPopup::InitializeAsync(&opened, players, {}).Forget(); });
    EXPECT_FALSE(list(*popup)->IsActive());
    EXPECT_TRUE(StepUntil([&] { return list(*popup)->IsActive(); }));
    EXPECT_EQ(players->Asked, 2);

    players->Asked = 0;
    popup->Close();
    popup = Open<LeaderboardPopup>(
        [&](LeaderboardPopup& opened) { LeaderboardPopup::InitializeAsync(&opened, players, {}).Forget(); });
    popup->Close();
    for (int frame = 0; frame < 200; ++frame) Engine::Step(1.0 / 60);
    EXPECT_LE(players->Asked, 1);
}

}  // namespace
}  // namespace ombrik
