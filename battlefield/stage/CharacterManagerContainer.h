/*
 * Gives access to the managers of both sides through one singleton.
 */
#pragma once

#include "battlefield/stage/AllyManager.h"
#include "common/utility/Singleton.h"
#include "run/flow/EnemyManager.h"

namespace ombrik {

// Both sides of the battle.
class CharacterManagerContainer : public Singleton<CharacterManagerContainer> {
    DESCRIBED_CLASS(CharacterManagerContainer, Singleton<CharacterManagerContainer>)

public:
    // The member hides the type's name, hence the namespace.
    Ref<ombrik::AllyManager> AllyManager;
    Ref<ombrik::EnemyManager> EnemyManager;
};

}  // namespace ombrik
