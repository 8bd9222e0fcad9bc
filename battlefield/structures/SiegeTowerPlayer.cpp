/*
 * Sets the player's tower up for a fight, brings it back and heals it, raising an authored event
 * after each. Starting and reviving share StandAnew and differ only in the health they begin with.
 * Whether the tower may use its skills depends on a remote list of names.
 */
#include "battlefield/structures/SiegeTowerPlayer.h"

#include <algorithm>
#include <string>
#include <vector>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/units/TroopAIModule.h"
#include "common/IRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

class TroopBehavioursABTest : public IRemoteConfig {
    DESCRIBED_CLASS(TroopBehavioursABTest, IRemoteConfig)

public:
    static constexpr const char* SIEGE_TOWER_PLAYER = "SiegeTowerPlayer";

    // Names of the units that take part in the variant. The tower looks for its own name here.
    std::vector<std::string> NewTroops;
};
DESCRIBE(TroopBehavioursABTest, NewTroops)

DESCRIBE(SiegeTowerPlayer, OnMatchStart, OnWaveEnd, OnRevived, OnHealed)

// The player's tower only fights in a variant test.
ItemNames SiegeTowerPlayer::ItemID() const { return ItemNames::SiegeTowerPlayer; }

void SiegeTowerPlayer::InitializeModules() {
    // The base class goes first, because AIModule is used below.
    TowerStructure::InitializeModules();
    const auto& fighters = GetRemoteConfiguration<TroopBehavioursABTest>()->NewTroops;
    // A tower that isn't on the list is given an empty set of skills.
    if (std::ranges::find(fighters, TroopBehavioursABTest::SIEGE_TOWER_PLAYER) == fighters.end())
        AIModule->ForceUseSkills({});
}

void SiegeTowerPlayer::StandAnew(double maxHealth, double health) {
    Reset(maxHealth, health);
    // Resetting isn't enough: the tower also has to be entered in the list of allies for each new
    // start.
    CharacterManagerContainer::Instance()->AllyManager->AddCharacterToList(*this);
}

void SiegeTowerPlayer::InitializeForFight(double maxHealth) {
    StandAnew(maxHealth, maxHealth);
    OnMatchStart.Raise();
}

void SiegeTowerPlayer::ReviveStructure(double maxHealth, double health) {
    StandAnew(maxHealth, health);
    OnRevived.Raise();
}

void SiegeTowerPlayer::HealToFull() {
    // Heals just what is missing: with 300 of 1000 left, it passes 700.
    HealthController->HealThis(HealthController->MaxHealth() - HealthController->Health(), true, false);
    OnHealed.Raise();
}

}  // namespace ombrik
