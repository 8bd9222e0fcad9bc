#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "items/rewards/RewardSO.h"

namespace ombrik {

class ChestSO : public ItemSO {
    DESCRIBED_CLASS(ChestSO, ItemSO)

public:
    Types Type() const override { return _types; }
    bool Stackable() const override { return _stackable; }

    Ref<Sprite> MiniIcon;
    Ref<Sprite> OpenedState;
    ombrik::DropStrategy DropStrategy{};
    bool DropShouldBeUnique = false;

private:
    Types _types = Types::DAILYCHEST;
    bool _stackable = false;
};

// A chest with its possible contents. To open it, claim its content.
class Chest : public Item {
    DESCRIBED_CLASS(Chest, Item)

public:
    Chest() = default;
    Chest(Ref<ombrik::ChestSO> settings, std::vector<std::shared_ptr<ItemDrop>> content);
    ~Chest() override;

    Ref<ItemSO> Settings() const override { return _chestSettings; }
    const Ref<ombrik::ChestSO>& ChestSO() const { return _chestSettings; }
    const Ref<RewardSO>& Content() const { return _content; }

private:
    Ref<ombrik::ChestSO> _chestSettings;
    Ref<RewardSO> _content;  // its own
};

DESCRIBED_ENUM(ScalingMethod, None, ByLevel)

// A line of the table of chests.
struct CSVItemDrop {
    ItemNames ItemId{};
    int Rarity = -1;
    float DropRate = 0, MinAmount = 0, MaxAmount = 0;
    ombrik::ScalingMethod ScalingMethod{};
    int StartLevelShowUp = 0;
};
struct ChestDrop {
    std::vector<CSVItemDrop> Rewards;

    // What a chest of that level can contain. Lines for higher levels stay in the list, but empty.
    std::vector<std::shared_ptr<ItemDrop>> ToDrops(int level) const;
};

namespace CSVChestProvider {
// By the chests' ids. The first line names the columns. Raises a
// FormatError with line, column and the most similar valid name.
std::map<ItemNames, ChestDrop> ParseCSV(std::string_view csv);
// Reads the packaged table. Its errors also name the file.
std::map<ItemNames, ChestDrop> Load();
}  // namespace CSVChestProvider

namespace ChestDropScaling {
// Coins grow with the chest's level.
DropRange ScaleDrop(DropRange range, ItemNames item, ScalingMethod method, int level);
}  // namespace ChestDropScaling

}  // namespace ombrik
