// What lessons ask before they begin or speak: whether the player is there, can do what they show, or knows it already.

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "collection/deck/DeckScreen.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerSO.h"
#include "commerce/CurrencyFreebieController.h"
#include "common/GameState.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/records/BlessingData.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"
#include "tutorial/AStepCondition.h"
#include "tutorial/selectors/GearViewSelectors.h"

namespace ombrik::FTUE {

// Where the player is

// He stands on the lobby's home page, and nothing lies over it: so no lesson takes him away from what he is doing.
class HomePageStepCondition : public AStepCondition {
    DESCRIBED_CLASS(HomePageStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        const auto menu = GetOpenMainMenu();
        return menu && menu->CurrentTab() == TabId::Root && GamePhase::Current() == GameState::Pregame &&
               PopupSystem::Current()->IsEmpty();
    }
};
DESCRIBE(HomePageStepCondition)

// He looks at his gears, and at none of them alone.
class DeckPageStepCondition : public AStepCondition {
    DESCRIBED_CLASS(DeckPageStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        const auto deck = FindDeckScreen();
        return GetOpenMainMenu() && deck && deck->Owner()->IsActiveInHierarchy() &&
               PopupSystem::Current()->IsEmpty();
    }
};
DESCRIBE(DeckPageStepCondition)

class GameStateStepCondition : public AStepCondition {
    DESCRIBED_CLASS(GameStateStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GamePhase::Current() == _gameState; }

private:
    GameState _gameState{};
};
DESCRIBE(GameStateStepCondition, _gameState)

class OpenPopupStepCondition : public AStepCondition {
    DESCRIBED_CLASS(OpenPopupStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        return std::ranges::any_of(PopupSystem::Current()->ActivePopups(), [this](const auto& popup) {
            return popup->GetType().Is(_popup->GetType());
        });
    }

private:
    Ref<Popup> _popup;  // only its class counts
};
DESCRIBE(OpenPopupStepCondition, _popup)

// Gears

// The deck has a free place, and the player has a gear for it.
class DeckRoomStepCondition : public AStepCondition {
    DESCRIBED_CLASS(DeckRoomStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GetGearService()->Deckbuilding().IsDeckNotCompleted(); }
};
DESCRIBE(DeckRoomStepCondition)

// The player owns that gear, or any dummy if none is named. With `_isEquipped` it has to be in the deck.
class OwnedGearStepCondition : public AStepCondition {
    DESCRIBED_CLASS(OwnedGearStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        return std::ranges::any_of(GetGearService()->Inventory(), [this](const auto& gear) {
            const bool isMeant = _gear ? gear->Id() == _gear->Id : gear->IsDummy();
            return isMeant && (gear->IsEquipped || !_isEquipped);
        });
    }

private:
    Ref<ScriptableGear> _gear;
    bool _isEquipped = false;
};
DESCRIBE(OwnedGearStepCondition, (_gear, Optional), _isEquipped)

// So many gears have grown: the player has fed them.
class GrownGearsStepCondition : public AStepCondition {
    DESCRIBED_CLASS(GrownGearsStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        return std::ranges::count_if(GetGearService()->Inventory(), [](const auto& gear) {
                   return gear->Level() > 1 || gear->Rank() > 1;
               }) >= _least;
    }

private:
    int _least = 1;
};
DESCRIBE(GrownGearsStepCondition, _least)

// Gears grow by experience cards, and eat nothing.
class ExperienceCardsStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ExperienceCardsStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate; }
};
DESCRIBE(ExperienceCardsStepCondition)

// Summons and skills

class PayableSummonStepCondition : public AStepCondition {
    DESCRIBED_CLASS(PayableSummonStepCondition, AStepCondition)

public:
    bool IsValid() const override { return _banner->HasSummonPurchasable(); }

private:
    Ref<BannerSO> _banner;
};
DESCRIBE(PayableSummonStepCondition, _banner)

// The player has summoned from that banner: its bar is no longer empty.
class UsedBannerStepCondition : public AStepCondition {
    DESCRIBED_CLASS(UsedBannerStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        return std::ranges::any_of(_banner->Features(),
                                   [](const auto& feature) { return feature->GetSummonsAmount() > 0; });
    }

private:
    Ref<BannerSO> _banner;
};
DESCRIBE(UsedBannerStepCondition, _banner)

class PayableSkillStepCondition : public AStepCondition {
    DESCRIBED_CLASS(PayableSkillStepCondition, AStepCondition)

public:
    bool IsValid() const override { return SkillTreeManager::Instance()->HasAvailableUpgrade(); }
};
DESCRIBE(PayableSkillStepCondition)

class BoughtSkillStepCondition : public AStepCondition {
    DESCRIBED_CLASS(BoughtSkillStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        for (int column = 0; column < SkillTreeManager::NB_LINES; ++column) {
            if (SkillTreeManager::NodesBought(column) > 0) return true;
        }
        return false;
    }
};
DESCRIBE(BoughtSkillStepCondition)

// Gifts, quests, chests and blessings

// The player has taken a free gift of the shop today.
class TakenGiftStepCondition : public AStepCondition {
    DESCRIBED_CLASS(TakenGiftStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        return std::ranges::any_of(CurrencyFreebieController::TypeTimerKeys,
                                   [](const auto& gift) { return bool(Timer::TryGet(gift.second)); });
    }
};
DESCRIBE(TakenGiftStepCondition)

// A quest has a reward to claim.
class PendingQuestStepCondition : public AStepCondition {
    DESCRIBED_CLASS(PendingQuestStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GetActivityService()->HasPendingQuestsToClaim(); }
};
DESCRIBE(PendingQuestStepCondition)

// A chest of the day lies there, and boss gems can improve it if content asks for that.
class DailyChestStepCondition : public AStepCondition {
    DESCRIBED_CLASS(DailyChestStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        const auto chests = GetDailyChestService();
        const int slot = chests->GetFirstChest();
        return slot >= 0 && (!_canGrow || chests->CanUpgradeChestAtSlot(slot));
    }

private:
    bool _canGrow = false;
};
DESCRIBE(DailyChestStepCondition, _canGrow)

class ActiveBlessingStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ActiveBlessingStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GetBlessingsService()->GetBlessingData(_blessingType).IsActive(); }

private:
    BlessingType _blessingType{};
};
DESCRIBE(ActiveBlessingStepCondition, _blessingType)

// Bosses

// The player is strong enough for a boss, and has the tickets. The first ones wait on the bosses' own page.
class ReadyForBossStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ReadyForBossStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        const auto bosses = GetBossModeService();
        const bool hasOpenedPage = GetData<BossSave>()->FirstTimePlaying;
        return bosses->ShouldDisplayNotif() ||
               (!hasOpenedPage && !NumberExtension::ReadsLess(
                                      GetGearService()->GetTotalPower(),
                                      bosses->GetRequiredPlayerPower(*bosses->GetBossMissions().front())));
    }
};
DESCRIBE(ReadyForBossStepCondition)

class FoughtBossStepCondition : public AStepCondition {
    DESCRIBED_CLASS(FoughtBossStepCondition, AStepCondition)

public:
    bool IsValid() const override { return GetData<BossSave>()->LastPlayedBoss.has_value(); }
};
DESCRIBE(FoughtBossStepCondition)

}  // namespace ombrik::FTUE
