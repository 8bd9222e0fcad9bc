#include "platform/content/Assets.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

struct Spoon : Described {
    DESCRIBED_CLASS(Spoon, Described)
public:
    int Size = 0;
};
class Recipe : public Asset {
    DESCRIBED_CLASS(Recipe, Asset)
public:
    Task<std::string> Cook() {
        co_await tasks::NextFrame();
        co_return Text;
    }
    std::string Text;
    std::vector<std::shared_ptr<Spoon>> Spoons;
    Ref<class Oven> Tool;
};

class Oven : public Component {
    DESCRIBED_CLASS(Oven, Component)
public:
    Ref<Recipe> First;
    Ref<Oven> Spare;
};

DESCRIBE(Spoon, Size)
DESCRIBE(Recipe, Text, Spoons, Tool)
DESCRIBE(Oven, First, Spare)

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Assets of the test's own in place of the game's.
class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        Engine::Reset();
        std::filesystem::create_directories(_folder / "kitchen");
        setenv("OMBRIK_ASSETS", _folder.c_str(), 1);
    }
    ~AssetsTest() override {
        unsetenv("OMBRIK_ASSETS");
        std::filesystem::remove_all(_folder);
        Engine::Reset();
    }
    void Write(const std::string& file, const std::string& text) { std::ofstream(_folder / file) << text; }

private:
    std::filesystem::path _folder = testing::TempDir() + "ombrik_assets_" + std::to_string(getpid());
};

TEST_F(AssetsTest, AssetsAndTemplatesMayReferToEachOtherInCirclesFromAnyStart) {
    Write("kitchen/Cake.json", R"({"type": "Recipe", "text": "a cake", "tool": "kitchen/Oven"})");
    Write("kitchen/Oven.json", R"({"Oven": {"first": "kitchen/Cake", "spare": "kitchen/Oven"}})");
    for (const bool startsWithTemplate : {true, false}) {
        Engine::Reset();
        if (startsWithTemplate) Assets::Load<Oven>("kitchen/Oven");
        const auto cake = Assets::Load<Recipe>("kitchen/Cake");
        EXPECT_EQ(cake->Tool->First, cake);
        EXPECT_EQ(cake->Tool->Spare, cake->Tool);
        EXPECT_THAT(Assets::LoadAll<Recipe>("kitchen").size(), 1u);
    }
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
    EXPECT_TRUE(Assets::Exists("kitchen/Cakes/Plain"));
    EXPECT_FALSE(Assets::Exists("kitchen/Cakes/Burnt"));
    EXPECT_THROW(Assets::Load<Recipe>("kitchen/Cakes/Burnt"), NotFoundError);
    Write("kitchen/Pies.json", R"({"type": "Recipe", "assets": {"Apple": {"txt": "apple"}}})");
    try {
        Assets::Load<Recipe>("kitchen/Pies/Apple");
        ADD_FAILURE();
    } catch (const Error& error) {
        EXPECT_STREQ(
            error.what(),
            "assets/kitchen/Pies.json: Apple.txt: Recipe has no such member; did you mean \"Text\"?");
    }
}

TEST_F(AssetsTest, ADestroyedAssetIsGoneAtOnceButItsWorkGoesOn) {
    const auto recipe = Assets::Create<Recipe>();
    recipe->Text = "a text that is longer than a short one";
    const Task<std::string> meal = recipe->Cook();
    Assets::Destroy(recipe);
    EXPECT_FALSE(recipe);
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_EQ(meal.Result(), "a text that is longer than a short one");
}

}  // namespace
}  // namespace ombrik
