#include "playtest/Newcomer.h"

#include <fmt/format.h>
#include <unistd.h>

#include <functional>

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/UpgradeAnimationPopups.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/EventButton.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/gears/Gear.h"
#include "items/prices/Transactions.h"
#include "platform/core/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Button.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "playtest/Accounts.h"
#include "playtest/Processes.h"

namespace ombrik {

namespace {

class Newcomer {
public:
    Newcomer(PlayedGame& game, int seed)
        : _game(game), _hand(game.Hand), _player(Player::Create(PlayerSkill::plain, game.Hand, seed)) {}

    bool Play() {
        constexpr int mostRuns = 8;
        for (_runs = 1; _runs <= mostRuns && HasWishes(); ++_runs) {
            _game.Witness.ExpectRun();
            _player->PlayRun();
            LookAround();
        }
        for (const Wish& wish : _wishes) {
            if (!wish.IsFulfilled) fmt::print("He never {}: {}.\n", wish.Name, wish.Obstacle);
        }
        return !HasWishes();
    }

private:
    // Each tries what a page offers, and tells what was in the way; nothing if it was done.
    struct Wish {
        const char* Name;
        const char* Tab;
        std::string (Newcomer::*Try)();
        std::string Obstacle = "the page stays locked";
        bool IsFulfilled = false;
    };

    bool HasWishes() const { return !std::ranges::all_of(_wishes, &Wish::IsFulfilled); }

    void LookAround() {
        Settle();
        for (Wish& wish : _wishes) {
            if (wish.IsFulfilled || !IsHome() || !Open(wish.Tab)) continue;
            wish.Obstacle = (this->*wish.Try)();
            wish.IsFulfilled = wish.Obstacle.empty();
            if (_game.Photographer) _game.Photographer->TakePicture(wish.Tab);
            if (wish.IsFulfilled)
                fmt::print("He {} after {} runs and {:.0f} minutes.\n", wish.Name, _runs,
                           Clock::UnscaledTime() / 60);
            std::fflush(stdout);
            Settle();
        }
        if (IsHome()) Open("HomeTab");
    }

    static bool IsHome() {
        const auto phase = GameStateManager::Instance();
        return phase && phase->CurrentGameState() == GameState::Pregame;
    }
    // Until the lobby presents nothing more.
    void Settle() {
        do {
            if (IsHome()) _player->ComeHome();
            _hand.Wait(2);
        } while (!PopupSystem::Current()->IsEmpty());
    }
    bool Open(const char* tab) {
        const auto button = GetOpenMainMenu()->Owner()->FindBelow(tab);
        if (!button->GetComponent<AccessControlButton>()->HasAccess()) return false;
        Tap(button);
        return true;
    }
    // Only what lies open can be tapped.
    void Tap(const Ref<SceneObject>& control) {
        const Vec2 middle = ElementFrame::Of(*control).Area.Size() * 0.5f;
        const auto hits = EventSystem::RaycastAll(ElementFrame::ToScreen(*control).Apply(middle));
        if (hits.empty() || !hits.front()->IsBelow(*control))
            throw Error(fmt::format("{} can't be tapped: {} lies there.", control->Name(),
                                    hits.empty() ? "nothing" : hits.front()->Name()));
        _hand.Tap(*control);
        _hand.Wait(1);
    }

    std::string Summon() {
        const auto button = GetOpenMainMenu()->Owner()->FindBelow("SummonX1Button");
        if (!Unwrap<FreeTransaction>(button->GetComponent<PurchaseButton>()->Transaction()))
            return "no summon is free";
        Tap(button);
        _hand.Wait(2);
        const auto reveal = Popup::TryGetActive<SummonAnimationPopup>();
        if (!reveal) return "nothing came out of the portal";
        while (reveal && reveal->IsOpen()) {  // "Tap to close"
            _hand.Tap(*reveal->Owner()->FindBelow("BottomText"));
            _hand.Wait(1);
        }
        return "";
    }

    std::string Equip() {
        const auto page = Scenes::FindFirst<DeckScreen>();
        const auto cards = page->GetViews();
        if (cards.empty()) return "all his gears are in the deck";
        const auto gear = cards.front()->AssociatedGear();
        Tap(cards.front()->Owner());
        Tap(page->ActionView()->Add->Owner());
        for (const auto& slot : page->Slots()) {  // those that it can take the place of are marked
            if (!gear->IsEquipped && slot->Owner()->FindBelow("Replaceable")->IsActive()) Tap(slot->Owner());
        }
        return gear->IsEquipped ? "" : "the gear doesn't go into the deck";
    }

    std::string Feed() {
        const auto page = Scenes::FindFirst<DeckScreen>();
        Tap(page->Slots().front()->Owner());
        Tap(page->ActionView()->Upgrade->Owner());
        Tap(Scenes::FindFirst<CardPopUp>()->Owner()->FindBelow("LevelUpButton"));
        const auto panel = Scenes::FindFirst<FeedPanel>();
        std::string obstacle = "there is nothing to feed";
        if (PopupSystem::Current()->IsEmpty()) {
            for (const auto& card : panel->GetViews()) {
                if (panel->SelectedGears().empty()) Tap(card->Owner());
            }
        }
        Settle();
        if (!panel->SelectedGears().empty()) {
            Tap(panel->Owner()->FindBelow("PurchaseButton"));
            obstacle = Popup::TryGetActive<GearLevelupAnimationPopup>() ? "" : "he can't pay for the meal";
        }
        Settle();
        // After a meal the deck comes back by itself.
        if (const auto page = Scenes::FindFirst<UpgradeScreen>())
            Tap(page->Owner()->FindBelow("CloseScreen"));
        return obstacle;
    }

    std::string BuySkill() {
        for (const auto& skill : Scenes::FindAll<SkillButtonController>()) {
            if (skill->ButtonStatus() != SkillButtonController::Status::Current || !skill->CanAfford())
                continue;
            Tap(skill->Button()->Owner());
            return skill->IsObtained() ? "" : "the skill isn't his after the payment";
        }
        return "he can't pay for any";
    }

    std::string TakeChainStep() {
        const auto badge = Scenes::FindFirst<EventButton>();
        if (!badge) return "no chain of offers is there";
        Tap(badge->Owner());
        const auto popup = Popup::TryGetActive<ChainedOfferPopup>();
        if (!popup) return "its badge opens nothing";
        Tap(popup->GetFirstButton()->PurchaseButtonComponent()->Owner());
        const bool isTaken = popup->GetStateForIndex(0) == ChainedOfferButton::State::Bought;
        _hand.Wait(2);
        Tap(popup->Owner()->FindBelow("CloseButton"));
        return isTaken ? "" : "the free step isn't his";
    }

    PlayedGame& _game;
    Hand& _hand;
    std::unique_ptr<Player> _player;
    int _runs = 0;
    std::vector<Wish> _wishes{{"made the free summon", "SummonTab", &Newcomer::Summon},
                              {"equipped a gear", "GearsTab", &Newcomer::Equip},
                              {"fed a gear", "GearsTab", &Newcomer::Feed},
                              {"bought a skill", "SkillsTab", &Newcomer::BuySkill},
                              {"took the free step of a chain", "HomeTab", &Newcomer::TakeChainStep}};
};

}  // namespace

int PlayNewcomer(const PlaytestOptions& options) {
    const TemporaryFolder home;
    const auto play = [&](int) {
        alarm(1200);  // for a frame that never ends
        auto settings = options.ForGame();
        if (!options.Pictures.empty()) settings.Photographer.emplace(options.Pictures, "Newcomer");
        PlayedGame game(home / "new", options.Seed, std::move(settings));
        bool hasAll = false;
        game.Play([&] { hasAll = Newcomer(game, options.Seed).Play(); });
        if (!hasAll) throw Error("That is too slow for a new player.");
    };
    bool hasAll = false;
    RunInProcesses(1, play, [&](int, bool hasSucceeded) { return hasAll = hasSucceeded; });
    return hasAll ? 0 : 1;
}

}  // namespace ombrik
