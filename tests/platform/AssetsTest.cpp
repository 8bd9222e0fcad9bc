/*
 * Writes small asset files into a folder of the test's own and loads them as Recipes and Ovens,
 * the two kinds that refer to each other. Recipe is an asset and Oven a component of a template,
 * so the tests cover references in both directions, circles, tables of assets and templates inside
 * assets. Others check error messages, copies, records with assets as keys, and tasks that outlive
 * their asset. Paths leave out the ending ".json" and, for tables, add the name of the entry.
 */
#include "platform/content/Assets.h"

#include <gmock/gmock.h>

#include "platform/content/AssetPaths.h"
#include "platform/data/Describe.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "tests/OwnAssets.h"

namespace ombrik {

struct Spoon : Described {
    DESCRIBED_CLASS(Spoon, Described)
public:
    int Size = 0;
};
class Recipe : public Asset {
    DESCRIBED_CLASS(Recipe, Asset)
public:
    // Text is read after the wait, so the Recipe's memory has to last until the task is done, even
    // when the asset is destroyed in between.
    Task<std::string> Cook() {
        co_await tasks::NextFrame();
        co_return Text;
    }
    // Title is not described, so no file or copy brings it along; it has to be derived again from
    // Text.
    void OnRead() { Title = "Recipe for " + Text; }

    std::string Text, Title;
    std::vector<std::shared_ptr<Spoon>> Spoons;
    // Oven is only declared here, as it is defined below and refers back to Recipe.
    Ref<class Oven> Tool;
};

struct Bill {
    DESCRIBED_RECORD(Bill)
    OrderedMap<Ref<Recipe>, int> Dishes;
};

class Oven : public Component {
    DESCRIBED_CLASS(Oven, Component)
public:
    // Has to be given: reading an Oven without it fails with "Oven needs a Recipe". Spare is
    // marked Optional and may be missing.
    Ref<Recipe> First;
    Ref<Oven> Spare;
};

DESCRIBE(Spoon, Size)
DESCRIBE(Recipe, Text, Spoons, Tool)
DESCRIBE(Bill, Dishes)
DESCRIBE(Oven, First, (Spare, Optional))

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Replaces the game's assets by those of the test.
class AssetsTest : public testing::Test {
protected:
    void Write(const std::string& file, const std::string& text) const { _assets.Write(file, text); }

private:
    const OwnAssets _assets{"ombrik_assets_"};
};

TEST_F(AssetsTest, AssetsAndTemplatesMayReferToEachOtherInCirclesFromAnyStart) {
    Write("kitchen/Cake.json", R"({"type": "Recipe", "text": "a cake", "tool": "kitchen/Oven"})");
    Write("kitchen/Oven.json", R"({"Oven": {"first": "kitchen/Cake", "spare": "kitchen/Oven"}})");
    // The circle is entered once at the template and once at the asset. Oven also names itself as
    // its spare, the shortest circle there is.
    for (const bool startsWithTemplate : {true, false}) {
        Engine::Reset();
        if (startsWithTemplate) Assets::Load<Oven>("kitchen/Oven");
        const auto cake = Assets::Load<Recipe>("kitchen/Cake");
        EXPECT_EQ(cake->Tool->First, cake);
        EXPECT_EQ(cake->Tool->Spare, cake->Tool);
        EXPECT_THAT(Assets::LoadAll<Recipe>("kitchen").size(), 1u);
    }
    // Start refers to Copy, and Copy begins as a copy of Start, which is not finished at that
    // point. Unlike a plain reference, a copy needs its source complete, so this circle is an
    // error.
    Write("kitchen/Copy.json", R"({"use": "kitchen/Start"})");
    Write("kitchen/Start.json", R"({"Oven": {"spare": "kitchen/Copy"}})");
    try {
        Assets::Load<Oven>("kitchen/Start");
        ADD_FAILURE();
    } catch (const JsonError& error) {
        EXPECT_THAT(error.what(), HasSubstr("refers to something that begins as its copy"));
    }
}

TEST_F(AssetsTest, ATableHoldsManyAssetsALineEach) {
    // "type" and "tool" stand beside "assets" and hold for each entry: Rich names no tool and
    // still gets the Oven.
    Write("kitchen/Cakes.json", R"({"type": "Recipe", "tool": "kitchen/Oven", "assets": {
        "Plain": {"text": "plain"},
        "Rich": {"text": "rich", "spoons": [{"size": 3}]}
    }})");
    Write("kitchen/Oven.json", R"({"Oven": {"first": "kitchen/Cakes/Rich"}})");
    const auto rich = Assets::Load<Recipe>("kitchen/Cakes/Rich");
    EXPECT_EQ(rich->Name(), "Rich");
    EXPECT_EQ(rich->Text, "rich");
    EXPECT_EQ(rich->Spoons.at(0)->Size, 3);
    EXPECT_EQ(rich->Tool->First, rich);
    EXPECT_EQ(Assets::LoadAll<Recipe>("kitchen").size(), 2u);
    // The path of a table works like a folder: it gives the same two Recipes as "kitchen".
    EXPECT_EQ(Assets::LoadAll<Recipe>("kitchen/Cakes").size(), 2u);
    EXPECT_TRUE(Assets::Exists("kitchen/Cakes/Plain"));
    // Exists answers false for an unknown entry, where Load throws.
    EXPECT_FALSE(Assets::Exists("kitchen/Cakes/Burnt"));
    EXPECT_THROW(Assets::Load<Recipe>("kitchen/Cakes/Burnt"), NotFoundError);
}

// An asset can contain its template, or use one that is written before the list of assets.
TEST_F(AssetsTest, AssetsMayHoldTheirTemplates) {
    Write("kitchen/Steel.json",
          R"({"Oven": {"first": "kitchen/Cakes/Rich"}, "children": [{"name": "Door"}]})");
    // Plain takes the tool written before the list. Rich replaces it by its own copy of Steel, in
    // which the part Door is renamed Gate. Steel refers back to Rich, so this is a circle, too.
    Write("kitchen/Cakes.json",
          R"({"type": "Recipe", "tool": {"use": "kitchen/Steel", "name": "Shared"}, "assets": {
        "Plain": {"text": "plain"},
        "Rich": {"tool": {"use": "kitchen/Steel", "parts": {"Door": {"name": "Gate"}}}}
    }})");
    const auto plain = Assets::Load<Recipe>("kitchen/Cakes/Plain"),
               rich = Assets::Load<Recipe>("kitchen/Cakes/Rich");
    EXPECT_EQ(plain->Tool->Owner()->Name(), "Shared");
    EXPECT_TRUE(rich->Tool->Owner()->Find("Gate"));
    // A copy of the template still refers to the asset itself, not to a copy of it.
    EXPECT_EQ(Instantiate(plain->Tool)->First, rich);
}

TEST_F(AssetsTest, MistakesNameFileAndPlaceAndLeaveNothingHalfRead) {
    // Loading starts at this Oven, so the mistake lies one reference away, and the message still
    // has to begin with the file of the Cake.
    Write("kitchen/Oven.json", R"({"Oven": {"first": "kitchen/Cake"}})");
    const struct {
        const char* Text;
        const char* Message;
    } cases[] = {
        {R"({"type": "Recipe", "tool": "kitchen/Oven", "txt": "x"})",
         R"(Cake.json: txt: Recipe has no such member; did you mean "text"?)"},
        {R"({"type": "Recipe", "Text": "x"})",
         R"(Cake.json: Text: Recipe has no such member; did you mean "text"?)"},
        {R"({"id": "Cake"})",
         R"(Cake.json: id: neither a component nor anything else that an object has; the file of an asset begins with its "type")"},
        {R"({"type": "Recipee"})",
         R"(Cake.json: type: "Recipee" is no class of assets; did you mean "Recipe"?)"},
        {R"({"type": "Recipe", "tool": "kitchen/Ofen"})",
         R"(Cake.json: tool: there is no Oven "kitchen/Ofen"; did you mean "Oven"?)"},
        {R"({"type": "Recipe", "tool": "Oven"})",
         R"(Cake.json: tool: there is no Oven "Oven"; did you mean "kitchen/Oven"?)"},
        {R"({"type": "Recipe", "tool": {"Ofen": {}}})",
         R"(Cake.json: tool: Ofen: neither a component nor anything else that an object has; did you mean "Oven"?)"},
        {R"({"type": "Recipe", "tool": {"Oven": {}}})",
         R"(Cake.json: tool: Oven.first: Oven needs a Recipe)"},
        {R"({"type": "Recipe", "assets": {"A": {}, "B": 5}})", "Cake.json: B: expected an object"},
        {R"({"type": "Recipe", "assets": {"A": {}, "A": {}}})", "Cake.json: assets.A stands there twice"},
        {R"({"type": "Recipe", "assets": {"A": {"spoons": [5]}}})",
         "Cake.json: A.spoons[0]: expected an object"},
        {R"({"type": )", "Cake.json: line 1"},
    };
    // The Oven's file stays the same in each round. If a failed load left the Oven behind, the
    // next round would find it and throw no error.
    for (const auto& each : cases) {
        Write("kitchen/Cake.json", each.Text);
        try {
            Assets::Load<Oven>("kitchen/Oven");
            ADD_FAILURE() << "no error for " << each.Text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), StartsWith(std::string("assets/kitchen/") + each.Message));
        }
    }
    // Assets that referred to the one that failed are read again, too.
    Write("kitchen/Cake.json", R"({"type": "Recipe", "tool": "kitchen/Oven"})");
    const auto cake = Assets::Load<Recipe>("kitchen/Cake");
    EXPECT_EQ(cake->Tool->First, cake);
    // A path that code asks for gives a NotFoundError, while a wrong path inside a file, as in the
    // cases above, gives a JsonError.
    EXPECT_THROW(Assets::Load<Recipe>("kitchen/Cakes"), NotFoundError);
}

TEST_F(AssetsTest, CopiesDeriveWhatTheirSourceDerived) {
    Write("kitchen/Cake.json", R"({"type": "Recipe", "text": "cake"})");
    // Title can only come from OnRead running for the copy, too.
    EXPECT_EQ(Assets::Clone(Assets::Load<Recipe>("kitchen/Cake"))->Title, "Recipe for cake");
}

TEST_F(AssetsTest, RecordsReferToAssetsByTheirPaths) {
    Write("kitchen/Cake.json", R"({"type": "Recipe"})");
    Bill bill;
    bill.Dishes[Assets::Load<Recipe>("kitchen/Cake")] = 2;
    // Made by code and not read from a file, so it has no path to be written as. Its entry is left
    // out of the text, both while it lives and after it is destroyed.
    const auto special = Assets::Create<Recipe>();
    bill.Dishes[special] = 3;
    JsonWriter writer({.WriteReference = AssetPaths::Of});
    const std::string text = R"({"Dishes":{"kitchen/Cake":2}})";
    EXPECT_EQ(writer.Write(bill).ToText(), text);
    Assets::Destroy(special);
    EXPECT_EQ(writer.Write(bill).ToText(), text);
    // Reading needs the resolver to turn the path back into the same asset that Load returns,
    // which then serves as the key.
    const auto read = ReadJson<Bill>(text, {.References = &AssetPaths::Resolver()});
    EXPECT_EQ(read.Dishes.at(Assets::Load<Recipe>("kitchen/Cake")), 2);
}

TEST_F(AssetsTest, ADestroyedAssetIsGoneAtOnceButItsWorkGoesOn) {
    const auto recipe = Assets::Create<Recipe>();
    // A long text usually lies in memory of its own, so reading it from a Recipe that was already
    // freed would be likely to show.
    recipe->Text = "a text that is longer than a short one";
    const Task<std::string> meal = recipe->Cook();
    Assets::Destroy(recipe);
    // The Ref tests false at once, although the waiting task still uses the object.
    EXPECT_FALSE(recipe);
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_EQ(meal.Result(), "a text that is longer than a short one");
}

}  // namespace
}  // namespace ombrik
