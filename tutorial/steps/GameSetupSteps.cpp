// Steps that change the state of the game before or during a lesson.
#include <memory>
#include <string>
#include <vector>

#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "items/config/Economy.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/PreGameRootCanvasController.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/OrderedMap.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/generation/ChapterSetupController.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/InstantStep.h"
#include "tutorial/steps/SummonSteps.h"

namespace ombrik::FTUE {

namespace {

// It flies to its counter, or players wonder why that has jumped.
void AddVisibly(const CurrencySO& currency, double amount) {
    GetWallet()->PrepareAnimate(currency.Id);
    currency.Add(amount, Vec2::Of(UIManager::ScreenCenter));
}

}  // namespace

// Makes the free blessings of new players free, or restores their prices.
class SetFreeBlessingsStep : public ATutorialStep {
    DESCRIBED_CLASS(SetFreeBlessingsStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        _buttons.clear();
        for (const std::string& id : GetRemoteConfiguration<ABTestingFTUE>()->ComputeFreeBlessingsId())
            _buttons.push_back(std::make_unique<SetPurchaseButtonFree>(id, _setFree));
        for (const auto& button : _buttons) co_await button->Execute(system);
    }
    void CleanUp(TutorialSystem& system) override {
        for (const auto& button : _buttons) button->CleanUp(system);
    }

private:
    bool _setFree = true;
    std::vector<std::unique_ptr<SetPurchaseButtonFree>> _buttons;
};
DESCRIBE(SetFreeBlessingsStep, _setFree)

// Unlocks a feature, and waits until the player has seen the presentation.
class UnlockFeature : public ATutorialStep {
    DESCRIBED_CLASS(UnlockFeature, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto popup = GetFeatureUnlockerService()->Unlock(_featureID);
        if (popup) co_await popup->WaitUntilClosed();
        co_await wait::NextFrame();
    }

private:
    std::string _featureID;
};
DESCRIBE(UnlockFeature, _featureID)

class AddCurrency : public AnInstantStep {
    DESCRIBED_CLASS(AddCurrency, ATutorialStep)

public:
    void OnRead() const {
        for (const auto& [currency, amount] : _currenciesToAdd)
            if (amount < 0) throw FormatError("currenciesToAdd can't be below 0");
    }
    void Do(TutorialSystem&) override {
        for (const auto& [currency, amount] : _currenciesToAdd) {
            try {
                if (currency)
                    AddVisibly(*currency, amount);
                else
                    ombrik::Log::Warning("CurrencySO is null in AddCurrency step");
            } catch (const std::exception& error) {
                ombrik::Log::Error("Failed to add currency " + currency->Name() + ": " + error.what());
            }
        }
    }

private:
    OrderedMap<Ref<CurrencySO>, double> _currenciesToAdd;
};
DESCRIBE(AddCurrency, _currenciesToAdd)

// Gives the player what is missing to the price of a gear's upgrade, once for each id. Gear XP is only given
// where gears are upgraded with it, since owning it changes an account for good.
class GiveEnoughCurrencyForGearUpgrade : public AnInstantStep {
    DESCRIBED_CLASS(GiveEnoughCurrencyForGearUpgrade, ATutorialStep)

public:
    void Do(TutorialSystem&) override { Give(); }

private:
    void Give() const {
        auto& given = GetData<TutorialData>()->MissionResults;
        if (given.contains(_id)) return;
        const auto price =
            GetGearService()->UpgradeSystem().GetLevelupTransaction(*_gear->AsGear(1, 1), _level);
        const bool usesGearXP = GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate;
        if (!price->PurchasableChecker()->IsPurchasable()) {
            for (const CurrencyPrice& part : price->Price()) {
                const double owned = part.Currency->Amount();
                if (part.Price <= owned || (part.Currency->Id == ItemNames::Gxp && !usesGearXP)) continue;
                AddVisibly(*part.Currency, part.Price - owned);
            }
        }
        given[_id] = true;
    }

    Ref<ScriptableGear> _gear;
    std::string _id;
    int _level = 1;
};
DESCRIBE(GiveEnoughCurrencyForGearUpgrade, _gear, _id, _level)

class ToggleDeckUpgradeRestrictions : public AnInstantStep {
    DESCRIBED_CLASS(ToggleDeckUpgradeRestrictions, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        GetGearService()->IgnoreDeckUpgradeRestrictions = !_enableRestrictions;
    }

private:
    bool _enableRestrictions = false;
};
DESCRIBE(ToggleDeckUpgradeRestrictions, _enableRestrictions)

// Shows the world behind the lobby.
class EnableChapterEnvironment : public AnInstantStep {
    DESCRIBED_CLASS(EnableChapterEnvironment, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        PreGameFirePitCharacterManager::Instance()->SetEnableChildren(true);
        ChapterSetupController::Instance()->SetEnableEnvironment(true);
    }
};
DESCRIBE(EnableChapterEnvironment)

// Does the same as the button "Fight".
class StartFight : public AnInstantStep {
    DESCRIBED_CLASS(StartFight, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        GetMainMenuSubScreen<PreGameRootCanvasController>()->OnStartPressed();
    }
};
DESCRIBE(StartFight)

// Marks lessons as completed, unless the player has progress in them.
class ValidateTutorialsID : public AnInstantStep {
    DESCRIBED_CLASS(ValidateTutorialsID, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        for (const TutorialId id : _idsToValidate)
            GetData<TutorialData>()->CompletedVersions.try_emplace(id, "0.1");
    }

private:
    std::vector<TutorialId> _idsToValidate;
};
DESCRIBE(ValidateTutorialsID, _idsToValidate)

// Pushes a card of the deck screen onto the stack, for a later step.
class AddGearToStack : public AnInstantStep {
    DESCRIBED_CLASS(AddGearToStack, ATutorialStep)

public:
    void Do(TutorialSystem& system) override { system.PushData(_gearViewSelector->GetGearView()); }

private:
    std::unique_ptr<IGearViewSelector> _gearViewSelector;
};
DESCRIBE(AddGearToStack, _gearViewSelector)

// Shows how the newest slot of the deck opens.
class UnlockNewSlotVisually : public ATutorialStep {
    DESCRIBED_CLASS(UnlockNewSlotVisually, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const int slot = GetRemoteConfiguration<SlotsUnlockConfig>()->GetNumberOfSlotsForCurrentLevel() - 1;
        const auto deck = FindDeckScreen();
        if (deck && slot >= 0 && slot < std::ssize(deck->Slots())) {
            deck->Slots()[static_cast<std::size_t>(slot)]->UnlockAnimation();
            co_await wait::Seconds(1);
        }
        GetGearService()->Deckbuilding().RefreshLockedSlots();
    }
};
DESCRIBE(UnlockNewSlotVisually)

}  // namespace ombrik::FTUE
