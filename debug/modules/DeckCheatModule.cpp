/*
 * Gives and removes gears, with a choice by name, by rarity or one of each. Definitions filters
 * the gear settings into lists; AddGears turns such a list into a dropdown that writes the chosen
 * index to a field, and AddCount adds the number field whose action reads that index again. The
 * gifts all end in Give, which claims them as a reward. Indices and lists have to stay in step, so
 * a list is used in the same order for the options and for the lookup.
 */
#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "common/utility/MiscUtility.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "lobby/MainMenu.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/ui/controls/TextInput.h"

namespace ombrik {

namespace {

// The player's gears.
class DeckCheatModule : public ACheatModule {
    DESCRIBED_CLASS(DeckCheatModule, ACheatModule)
    using Gears = std::vector<Ref<ScriptableGear>>;

public:
    std::string Title() const override { return "Deckbuilding"; }
    int Priority() const override { return 5; }

    void InitializeModule(Cheat::Window& window) override {
        // New dropdowns show their first option without calling their actions, so the choices go
        // back to 0 with them.
        _givenGear = _randomGearAdd = _rarity = _dummy = 0;
        window.AddToggle("Ignore Deck Restrictions", GetGearService()->IgnoreDeckUpgradeRestrictions,
                         [](bool isOn) {
                             // One toggle drives both restrictions, though its initial state comes
                             // from the first alone.
                             GetGearService()->IgnoreDeckUpgradeRestrictions = isOn;
                             GetGearService()->SetIgnoreDeckSlotRestrictions(isOn);
                         });

        // Unlike the pool for random gears, this list doesn't filter out dummies.
        const Gears givable =
            Definitions([](const ScriptableGear& gear) { return gear.IsCollected() && !IsCore(gear); });
        window.AddLabel("Give Gear");
        AddGears(givable, _givenGear);
        // The action keeps a copy of the list, as the local one is gone by the time of a click.
        // The index is a field, so the click sees the latest choice.
        AddCount("1", [=, this](int count) { Give(*givable.at(_givenGear), count); });

        window.AddLabel("Give random Gear");
        window.AddDropdown({"Any", "Common", "Uncommon", "Rare", "Epic", "Legendary"},
                           [this](int index) { _randomGearAdd = index; });
        AddCount("10", [this](int count) { AddRandomGear(count); });

        const Gears dummies = Definitions([](const ScriptableGear& gear) { return gear.IsDummy(); });
        window.AddLabel("Give dummy");
        // There is no "Any" here, so the index goes to GetRarity as it is: "Rare" is 2, while it
        // is 3 in the dropdown above.
        window.AddDropdown({"Common", "Uncommon", "Rare", "Epic", "Legendary"},
                           [this](int index) { _rarity = index; });
        AddGears(dummies, _dummy);
        AddCount("1", [=, this](int count) {
            Give(*dummies.at(_dummy), count, RewardOptions::Rarity(GetItemService()->GetRarity(_rarity)));
        });

        window.AddButton("Get one gear of each", &DeckCheatModule::GetOneGearOfEach);
        // Equipped gears stay, since only the unequipped ones are passed on.
        window.AddButton("Clear Gears", [] { GetGearService()->Remove(GetGearService()->Unequipped()); });
    }
    void OnMenuActivated() override { ShowOnlyIn<MainMenu>(); }

private:
    static bool IsCore(const ScriptableGear& gear) {
        // Compares addresses, so the argument has to be the definition itself and not a copy of
        // it.
        return std::ranges::any_of(GetGearService()->CoreGear(),
                                   [&](const auto& core) { return core == &gear; });
    }
    static Gears Definitions(const std::function<bool(const ScriptableGear&)>& fits) {
        Gears gears;
        std::ranges::copy_if(GetGearService()->GearSettings, std::back_inserter(gears),
                             [&](const auto& gear) { return fits(*gear); });
        return gears;
    }
    static void Give(const ScriptableGear& gear, int count, const RewardOptionList& options = {}) {
        GetItemService()->Reward().Claim(gear.Id, count, TransactionLocation::None, options);
    }

    // The action writes to chosen long after this method has returned, so it has to be a field of
    // the module and not a local variable.
    void AddGears(const Gears& gears, int& chosen) {
        std::vector<Dropdown::Option> options;
        for (const auto& gear : gears) options.push_back({NameOf(gear->Id), gear->BoardIcon()});
        _window->AddDropdown(
            std::move(options), [&chosen](int index) { chosen = index; },
            Cheat::CheatDropdown::Setup::TextAndImage);
    }
    void AddCount(const char* count, std::function<void(int)> add) {
        const auto field =
            _window
                ->AddInputButton("Add", count,
                                 [add](const std::string& text) {
                                     // Text that isn't a number, "0" and "-3" all end in the
                                     // warning, so the actions can rely on a count of at least 1.
                                     if (const auto number = ParseInt(text); number && *number > 0)
                                         add(*number);
                                     else
                                         Log::Warning("The number has to be 1 or more.");
                                 })
                ->InputField;
        field->SetContentType(ContentType::IntegerNumber);
        // Four characters keep a typed count at 9999 or less, which also limits the rounds of the
        // loop in AddRandomGear.
        field->SetCharacterLimit(4);
    }

    void AddRandomGear(int count) const {
        // "Any" is option 0 and becomes -1. The others move down by one: "Common" from 1 to 0,
        // "Legendary" from 5 to 4.
        const auto rarity = GetItemService()->GetRarity(_randomGearAdd - 1);  // null for any
        const Gears pool = Definitions([&](const ScriptableGear& gear) {
            return gear.IsCollected() && (!rarity || gear.Rarity == rarity) && !gear.IsDummy() &&
                   !IsCore(gear);
        });
        // Draws again for each piece, so a count of 10 makes ten claims and may repeat a gear. No
        // gear may fit the rarity, and then the loop doesn't start, as there is nothing to draw
        // from.
        for (; count > 0 && !pool.empty(); --count) Give(*MiscUtility::GetRandom(pool), 1);
    }

    static bool ShouldNotSpawn(ItemNames id) {
        using enum ItemNames;
        constexpr ItemNames excluded[] = {
            GearBreakable,     GearDefaultSpinner, GearHeavy,           GearMining,         GearNegativeOne,
            GearProductionOne, GearProductionTwo,  GearProductionThree, GearProductionFour, GearStone};
        return std::ranges::count(excluded, id) > 0;
    }
    // Stricter than the other lists: besides core gears and dummies it leaves out GXP, random
    // gears and those that ShouldNotSpawn names.
    static void GetOneGearOfEach() {
        for (const auto& gear : Definitions([](const ScriptableGear& each) {
                 return each.IsCollected() && !each.IsDummy() && !IsCore(each) &&
                        !ItemNamesHelper::IsGXP(each.Id) && !ItemNamesHelper::IsRandomGear(each.Id) &&
                        !ShouldNotSpawn(each.Id);
             })) {
            Log::Information("Giving gear: " + NameOf(gear->Id));
            Give(*gear, 1);
        }
    }

    int _givenGear = 0, _randomGearAdd = 0, _rarity = 0, _dummy = 0;  // the selected choices
};
DESCRIBE(DeckCheatModule)

}  // namespace

}  // namespace ombrik
