/*
 * Tests the skill tree from its text tables through the manager and the save record to the page
 * that sells the nodes. Tables name the nodes and lay them out in three columns; a row is either
 * normal, bought column by column, or a step that counts for all columns at once. UpgradeBought in
 * the save holds the progress of each column, and tests set it directly to start at a chosen
 * place. Tests with tables of their own pass them to Initialize before they open a page. Purchases
 * run either through the manager, which asks for no coins, or through a PurchaseButton on the
 * page, which does.
 */
#include <set>

#include "collection/skilltree/SkillButtonController.h"
#include "collection/skilltree/SkillTreePopups.h"
#include "collection/skilltree/SkillTreeViewController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/skills/CurrencyService.h"
#include "items/views/RewardView.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Content.h"
#include "tests/Game.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// Each case spoils one text of the record. OnRead must name the place in a warning and put the
// packaged text back, so that the tree never works with half a table.
TEST(SkillTreeTablesTest, ATextThatCantBeReadIsNamedAndThePackagedOnesHold) {
    struct Case {
        std::string ABSkillTree::*Text;
        std::string Value, Message;
    };
    for (const Case& wrong :
         {Case{&ABSkillTree::EntriesCSV, "head\nDamage,ten,20",
               "EntriesCSV cannot be read: line 2, cell 2: Cannot convert ten"},
          Case{&ABSkillTree::EntriesCSV, "head\nDamage,10",
               "EntriesCSV cannot be read: line 2, cell 2: expected a name"},
          Case{&ABSkillTree::EntriesCSV, "head\nDamage,10,-20",
               "EntriesCSV cannot be read: line 2, cell 3: a cost below 0"},
          Case{&ABSkillTree::LayoutCSV, "head\n1,2",
               "LayoutCSV cannot be read: line 2, cell 2: expected three"},
          Case{&ABSkillTree::LayoutCSV, "head\n1,2,999",
               "LayoutCSV cannot be read: line 2, cell 3: There is no node 999"},
          Case{&ABSkillTree::LayoutCSV, "head\n0,2,3",
               "LayoutCSV cannot be read: line 2, cell 1: There is no node 0"},
          Case{&ABSkillTree::SkillTreeBundlesJson, "[{", "SkillTreeBundlesJson cannot be read"}}) {
        LogCapture log;
        ABSkillTree record;
        // The dot binds more tightly than the .* operator, so this picks the member that
        // wrong.Text points to.
        record.*wrong.Text = wrong.Value;
        record.OnRead();
        EXPECT_TRUE(log.Contains(LogLevel::Warning, wrong.Message)) << wrong.Message;
        EXPECT_EQ(record.*wrong.Text, ABSkillTree().*wrong.Text);
    }
}

class SkillTreeTest : public GameTest {
protected:
    SkillTreeTest() {
        EXPECT_TRUE(StepUntil([] { return bool(SkillTreeManager::Instance()); }));
    }

    SkillTreeManager& tree = *SkillTreeManager::Instance();
    // The same record that the tree works on: what a test writes here, the tree's next answer
    // reflects. Values that the tree has counted from it, such as levels, need OnCreated or
    // Migrate to follow.
    Ref<SkillTreeSave> save = GetData<SkillTreeSave>();
};

TEST_F(SkillTreeTest, ColumnsAreBoughtNodeByNodeAndStepsForAll) {
    EXPECT_EQ(tree.GetLastUpgradeCost(0), 20);
    EXPECT_FALSE(tree.HasAvailableUpgrade());
    // Exactly the cost of the first node, so that the available upgrade hangs on these coins
    // alone.
    GetItemService()->Reward().Claim(ItemNames::GreenCoins, 20, TransactionLocation::None);
    EXPECT_TRUE(tree.HasAvailableUpgrade());

    const int locked = tree.GetLockedSkillsCount();
    const double damage = GetCurrencyService()->GetSkillPower(SkillID::Damage);
    EXPECT_EQ(tree.PurchaseLastSkillInColumn(0, RowType::Normal).Skill->ThisSkillID, SkillID::Damage);
    EXPECT_EQ(GetCurrencyService()->GetSkillPower(SkillID::Damage), damage + 10);
    EXPECT_EQ(tree.GetLockedSkillsCount(), locked - 1);

    // Only 20 coins were ever claimed, so these purchases show that the manager leaves payment to
    // its caller. With the node bought above, the columns stand at 3, 2 and 2, which completes
    // rows 0 to 2.
    for (const int column : {0, 0, 1, 1, 2, 2}) tree.PurchaseLastSkillInColumn(column, RowType::Normal);
    EXPECT_EQ(tree.GetCurrentProgressionY(), 3);
    EXPECT_EQ(tree.TypeOfRow(3), RowType::Step);
    // Column 1 stands for any column here: a step raises all three, from 3, 2, 2 to 4, 3, 3, and
    // claims its bundle.
    tree.PurchaseLastSkillInColumn(1, RowType::Step);
    EXPECT_THAT(save->UpgradeBought, ElementsAre(4, 3, 3));
    EXPECT_THAT(save->BundlesClaimed, ElementsAre("Bundle 1"));

    // A completed column has nothing left to buy. With the whole tree, all skills are full.
    save->UpgradeBought = {999, 999, 999};
    EXPECT_EQ(tree.GetLastUpgradeCost(0), SkillTreeManager::Done);
    // Counts the skill levels anew from the save, which was changed behind the tree's back.
    tree.OnCreated();
    EXPECT_EQ(tree.CurrentLevelPerSkills, tree.MaxLevelPerSkills);
}

TEST_F(SkillTreeTest, NodesShowWhatTheyRaiseAndAStepWaitsForAllColumns) {
    // One node short of the first step: column 2 needs a second one to reach 3, 2, 2.
    save->UpgradeBought = {3, 2, 1};
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
            ->GetComponent<SkillTreeViewController>();
    page->Open();
    Engine::Step(0.1);
    // The missing node, in row 2 of column 2. Buying it is what opens the step in row 3.
    const auto node = page->RowAt(2)->SkillButtons()[2];
    EXPECT_EQ(node->Owner()->FindBelow("Icon")->GetComponent<Image>()->Sprite(),
              tree.EntryOf(tree.GetIdsOnRow(2)[2]).Skill->Sprite);
    const auto step = page->RowAt(3)->Owner()->FindBelow("Step")->GetComponent<SkillButtonController>();
    EXPECT_EQ(step->ButtonStatus(), SkillButtonController::Status::Locked);
    const auto end = [&](const char* line) {
        return RectTransform::Of(*page->Owner()->FindBelow(line))->Height();
    };
    // Measured before the purchase, since the line grows over several frames afterwards.
    const float before = end("Next2");
    GetWallet()->Add(ItemNames::GreenCoins, 1000);
    node->Owner()->GetComponentInChildren<PurchaseButton>()->Purchase();
    EXPECT_EQ(step->ButtonStatus(), SkillButtonController::Status::Current);
    EXPECT_TRUE(StepUntil([&] { return end("Next2") > before; })) << "the line leads to the step";
    std::vector<int> frames, rarities;
    // The views must come in the order of the bundle's contents, because the two lists are
    // compared place by place.
    for (const auto& reward : step->Owner()->GetComponentsInChildren<RewardView>())
        frames.push_back(reward->Rarity->Order);
    for (const auto& content : tree.EntryOf(tree.GetIdsOnRow(3)[0]).Bundle->Contents)
        rarities.push_back(content.Rarity);
    EXPECT_EQ(frames, rarities);

    save->UpgradeBought = {1, 0, 0};
    save->Save();
    // The heights are read right after this call with no frame between, so the lines must be set
    // without animation.
    page->RefreshSkillTreeLineFill(false);
    EXPECT_EQ(end("Current0"), end("Current1")) << "both begin at the first node";
}

TEST_F(SkillTreeTest, APurchaseMovesTheCounterOfItsSkill) {
    // Two nodes that each raise Damage by 10 for 20 coins, side by side in columns 0 and 1; the
    // underscore leaves column 2 empty. One purchase is therefore half of all Damage levels, the
    // 50% below.
    tree.Initialize(CSVSkillTreeDataProvider("head\nDamage,10,20\nDamage,10,20", "head\n1,2,_"));
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
            ->GetComponent<SkillTreeViewController>();
    page->Open();
    Engine::Step(0.1);
    // Enough for one of the two nodes, so that buying the first must dim the button of the second.
    GetWallet()->Add(ItemNames::GreenCoins, 20);
    const auto other = page->RowAt(0)->SkillButtons()[1]->Owner()->GetComponentInChildren<CanvasGroup>();
    EXPECT_EQ(other->Alpha(), 1);
    page->RowAt(0)->SkillButtons()[0]->Owner()->GetComponentInChildren<PurchaseButton>()->Purchase();
    EXPECT_EQ(page->Owner()->FindBelow("ProgressText")->GetComponent<Text>()->GetText(), "50%");
    EXPECT_LT(other->Alpha(), 1) << "there are no coins left for it";
}

TEST_F(SkillTreeTest, ADamagedRecordLeavesATree) {
    const auto damage = GetCurrencyService()->SkillIDDictionary.at(SkillID::Damage);
    // A value left over in the skill has to be cleared before the tree adds what the save holds,
    // or it would be counted into this player's power.
    damage->IncrementValue(10);  // by another account
    // Wrong in two ways: a number below 0 and a single column instead of three. OnCreated must
    // mend both, or asking for column 2 would reach past the end of the list.
    save->UpgradeBought = {-7};
    tree.OnCreated();
    EXPECT_EQ(damage->Value, 0);
    EXPECT_THAT(save->UpgradeBought, ElementsAre(0, 0, 0));
    EXPECT_EQ(tree.GetLastUpgradeCost(2), 20);
}

TEST_F(SkillTreeTest, EachNodeHasAPlaceButTheSpareOnes) {
    const ABSkillTree packaged;
    const CSVSkillTreeDataProvider tables(packaged.EntriesCSV, packaged.LayoutCSV);
    // Starts with the spare nodes, which may be absent from the layout. A node that is retired
    // from the layout on purpose has to be added here.
    std::set<int> placed{318, 319, 320};
    for (const auto& column : tables.GetColumnsIndexes()) placed.insert(column.begin(), column.end());
    // Counts from 1 because the layout names nodes that way; the last node has the number of
    // entries, not one less.
    for (int node = 1; node <= std::ssize(tables.GetSkillTreeEntries()); ++node)
        EXPECT_TRUE(placed.contains(node)) << "assets/collection/SkillTreeLayout.csv lacks node " << node;
}

TEST_F(SkillTreeTest, ANodeThatRaisesNothingIsNamed) {
    // Has to exist before Initialize, which is where the name is looked up and the error is
    // written.
    LogCapture log;
    // The misspelling is intended: it is close enough to a real skill for the error to suggest
    // one.
    tree.Initialize(CSVSkillTreeDataProvider("head\nDamge,10,20", "head\n1,_,_"));
    EXPECT_TRUE(
        log.Contains(LogLevel::Error, R"(sells "Damge", which no skill is called; did you mean "Damage"?)"));
}

TEST_F(SkillTreeTest, ASkillWithoutItsLookIsNamedOnce) {
    GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableUiImprovement = true;
    // Changes the loaded config itself, so it must happen before the page is instantiated and
    // reads its looks.
    std::erase_if(Assets::Load<SkillTreeButtonConfig>("collection/SkillLooks")->BackgroundPerRarities,
                  [](const auto& look) { return look.AssociatedSkill->ThisSkillID == SkillID::Damage; });
    Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
        ->GetComponent<SkillTreeViewController>()
        ->Open();
    // ElementsAre demands exactly one message, although several nodes raise Damage; a message for
    // each of them would fail here.
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("assets/collection/SkillLooks.json: backgroundPerRarities has no line for "
                            "balancing/Skills/Damage"));
}

// After the payment, an unknown reward or rarity must not stop the purchase.
TEST_F(SkillTreeTest, AStepLeavesOutWhatThisVersionDoesntHaveAndGivesGemsForWhatNobodyNeeds) {
    // Makes the dummy gear useless to the player, so that the step must pay gems in its place.
    GetWallet()->SetUse(ItemNames::GearDummy, [] { return false; });
    const double gems = GetWallet()->GetAmount(ItemNames::Diamonds);
    const auto tables = GetRemoteConfiguration<ABSkillTree>();
    // Set before Initialize, which builds the bundles from this text. The three contents are an
    // item that doesn't exist, a known item with an unknown rarity, and one without use.
    tables->SkillTreeBundlesJson = R"([{"Name": "Bundle 1", "UpgradeIndex": 1, "Contents": [
        {"ItemName": "UNDEFINED", "Rarity": 0, "Amount": 1}, {"ItemName": "RankToken", "Rarity": 5, "Amount": 5},
        {"ItemName": "GearDummy", "Rarity": 0, "Amount": 2}]}])";
    LogCapture log;
    // The same node in all three columns makes the row a step, which is why the purchase below
    // brings every column to 1.
    tree.Initialize(CSVSkillTreeDataProvider("head\nBundle 1,0,100", "head\n1,1,1"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Bundle 1 holds UNDEFINED"));
    const auto counter = MakeObject(R"({"use": "ui/Counter", "currency": "items/Diamonds"})")
                             ->FindBelow("Amount")
                             ->GetComponent<Text>();
    // Taken before the purchase to show that the counter doesn't follow the wallet at once.
    const std::string shown = counter->GetText();
    tree.PurchaseLastSkillInColumn(0, RowType::Step);
    EXPECT_EQ(GetWallet()->Get(ItemNames::RankToken)->Amount(), 5);
    // Two dummies became 40 gems, 20 for each. The left out item gives nothing, and the unknown
    // rarity doesn't keep the five RankTokens back.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), gems + 40);
    EXPECT_EQ(counter->GetText(), shown) << "it waits for their icons";
    EXPECT_THAT(save->UpgradeBought, ElementsAre(1, 1, 1));
}

TEST_F(SkillTreeTest, AStepGivesMinorsWhatItShowsThem) {
    MakePlayerAMinor();
    GetRemoteConfiguration<ABSkillTree>()->SkillTreeBundlesJson =
        R"([{"Name": "Bundle 1", "UpgradeIndex": 1, "Contents": [
        {"ItemName": "SpecialSummonToken", "Rarity": 0, "Amount": 1}, {"ItemName": "RankToken", "Rarity": 0, "Amount": 5}]}])";
    tree.Initialize(CSVSkillTreeDataProvider("head\nBundle 1,0,100", "head\n1,1,1"));
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
            ->GetComponent<SkillTreeViewController>();
    page->Open();
    // The bundle has two contents but a minor sees one view. The purchase has to leave out the
    // same item, so that nothing is given that wasn't shown.
    EXPECT_EQ(page->RowAt(0)->Owner()->FindBelow("Step")->GetComponentsInChildren<RewardView>().size(), 1u);
    tree.PurchaseLastSkillInColumn(0, RowType::Step);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::SpecialSummonToken), 0);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::RankToken), 5);
}

TEST_F(SkillTreeTest, TheCounterOfGemsThatAStepGivesNeverRunsBack) {
    // With both items useless, more than one reward of the step turns into gems, and their
    // arrivals must add up without the counter falling in between.
    for (const ItemNames useless : {ItemNames::GearDummy, ItemNames::RankToken})
        GetWallet()->SetUse(useless, [] { return false; });
    tree.OnCreated();
    save->UpgradeBought = {3, 2, 2};  // the first step comes next
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
            ->GetComponent<SkillTreeViewController>();
    page->Open();
    GetWallet()->Add(ItemNames::GreenCoins, 10000);
    const auto counter = MakeObject(R"({"use": "ui/Counter", "currency": "items/Diamonds"})");
    const auto shown = [&] {
        return std::stoi(counter->FindBelow("Amount")->GetComponent<Text>()->GetText());
    };
    const int before = shown();
    page->RowAt(3)->Owner()->FindBelow("Step")->GetComponentInChildren<PurchaseButton>()->Purchase();
    // The amount before the purchase is at index 0, so amounts[10] is the reading after ten
    // frames, when no gems may have arrived yet.
    std::vector<int> amounts{before};
    // Five seconds, long enough for the whole 60 gems to reach the counter.
    for (int frame = 0; frame < 300; ++frame) {
        Engine::Step(1.0 / 60);
        amounts.push_back(shown());
    }
    EXPECT_TRUE(std::ranges::is_sorted(amounts));
    EXPECT_EQ(amounts[10], before);
    EXPECT_EQ(amounts.back(), before + 60);
}

TEST_F(SkillTreeTest, TheMigrationDealsNodesByRowsAndGivesPassedSteps) {
    // Migrate does nothing while this flag is set, so tests clear it to get a run.
    save->MigrationDone_6_1_1 = false;
    save->UpgradeBought = {3, 3, 2};
    tree.Migrate();
    // The old nodes fill rows 0 to 2 with 3, 2 and 2, and the step in row 3 adds one to each
    // column: 4, 3, 3.
    EXPECT_THAT(save->UpgradeBought, ElementsAre(4, 3, 3));
    // The step was passed but never bought, so its bundle is listed here for the page to present.
    ASSERT_EQ(tree.MissingClaimedBundles.size(), 1u);
    EXPECT_EQ(tree.GetBundleRow(tree.MissingClaimedBundles.front()), 3);
    EXPECT_EQ(GetCurrencyService()->SkillIDDictionary.at(SkillID::Damage)->Value, 30);
    tree.Migrate();  // only runs once
    EXPECT_THAT(save->UpgradeBought, ElementsAre(4, 3, 3));
    // Forces another run to show that a bundle given once isn't listed again, even without the
    // flag's protection.
    save->MigrationDone_6_1_1 = false;
    tree.Migrate();
    EXPECT_TRUE(tree.MissingClaimedBundles.empty()) << "the player has them";
}

TEST_F(SkillTreeTest, WhoeverHadTheWholeTreeGetsAllSteps) {
    save->MigrationDone_6_1_1 = false;
    save->UpgradeBought = {200, 200, 200};
    tree.Migrate();
    // These are all the steps of the tree, so the number has to change when its tables gain or
    // lose one.
    EXPECT_EQ(tree.MissingClaimedBundles.size(), 8u);
    EXPECT_FALSE(tree.HasAvailableUpgrade());
}

TEST_F(SkillTreeTest, ThePageGoesThroughTheStepsThatTheMigrationGave) {
    save->MigrationDone_6_1_1 = false;
    save->UpgradeBought = {12, 12, 12};
    tree.Migrate();
    EXPECT_EQ(tree.MissingClaimedBundles.size(), 2u);
    // A copy, because the page empties the manager's list and the second pass needs the same steps
    // again.
    const auto steps = tree.MissingClaimedBundles;
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner())
            ->GetComponent<SkillTreeViewController>();
    // The page holds its scrolling while it leads the player through the steps, so the ScrollRect
    // tells whether that is still going on.
    const auto isFree = [&] { return page->ScrollRect()->IsEnabled(); };
    // The first pass closes the page in the middle of the steps, the second lets them run to their
    // end. Scrolling must come back either way, or the page would stay stuck when it is opened
    // next.
    for (const bool staysOpen : {false, true}) {
        tree.MissingClaimedBundles = steps;
        page->Open();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<SkillTreeUpdatePopup>()); }));
        Popup::TryGetActive<SkillTreeUpdatePopup>()->OnOkButtonClicked();
        // The list is emptied as soon as the popup is confirmed, before the page moves, so closing
        // early doesn't bring the same steps up again.
        EXPECT_TRUE(tree.MissingClaimedBundles.empty());
        EXPECT_TRUE(StepUntil([&] { return !isFree(); }));
        if (!staysOpen) page->Close();
        EXPECT_TRUE(StepUntil(isFree));
    }
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
}

}  // namespace
}  // namespace ombrik
