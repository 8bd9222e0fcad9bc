// Steps around quests, popups, the pause and texts, and those that hand values to later steps.

#include "common/GameState.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "items/gears/GearService.h"
#include "persistence/local/Converter600.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestPopup.h"
#include "progression/quests/views/QuestScreen.h"
#include "run/WorldSettingsManager.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/GearPlacementPopup.h"
#include "tutorial/MigrationValues.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialText.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/selectors/DataGetters.h"
#include "tutorial/selectors/DeckCurators.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// Popups and pauses

class OpenMainBattlePassInfoPopupStep : public AnInstantStep {
    DESCRIBED_CLASS(OpenMainBattlePassInfoPopupStep, ATutorialStep)

public:
    // Only opens the popup. Do cannot wait for it to be closed, so the next step may begin while
    // it is still open.
    void Do(TutorialSystem&) override { MainBattlePassInfoPopup::Open(false); }
};
DESCRIBE(OpenMainBattlePassInfoPopupStep)

class PauseStep : public ATutorialStep {
    DESCRIBED_CLASS(PauseStep, ATutorialStep)

public:
    // Ends at once and leaves the pause as set, so the following steps run under it until another
    // PauseStep with _pause false, or CleanUp, lifts it.
    Routine Execute(Ref<TutorialSystem>) override {
        WorldSettingsManager::Instance()->SetPause(_pause, "Lesson");
        co_return;
    }
    // Undoes only what this step can have caused: one that lifted the pause has nothing to take
    // back. The settings may be gone by the time of the clean-up, hence the check. The key has to
    // be the same as in Execute.
    void CleanUp(TutorialSystem&) override {
        if (const auto settings = WorldSettingsManager::Instance(); settings && _pause)
            settings->SetPause(false, "Lesson");
    }

private:
    bool _pause = false;
};
DESCRIBE(PauseStep, _pause)

// Explains in the next shop why gears far from a spinner produce less.
class PowerLossStep : public ATutorialStep {
    DESCRIBED_CLASS(PowerLossStep, ATutorialStep)

public:
    // Waits for the state itself and not for a change to it, so a step that begins in the shop
    // goes on without waiting for the next one. The lesson then stands still until the popup is
    // closed.
    Routine Execute(Ref<TutorialSystem>) override {
        co_await wait::Until([] { return GamePhase::Current() == GameState::Store; });
        const auto popup =
            Popup::New<GearPlacementPopup>(_popupPrefab).SetBackdrop(BackdropUsage::BlockRaycast);
        popup.Build();
        co_await popup.WaitUntilClosed();
    }

private:
    Ref<GearPlacementPopup> _popupPrefab;
};
DESCRIBE(PowerLossStep, _popupPrefab)

// Quests

// Waits until the player opens the quests, shows a completed one on its page, and waits until he has claimed it.
class ForceToClaimQuest : public APointingStep {
    DESCRIBED_CLASS(ForceToClaimQuest, APointingStep)

public:
    // The quests may change and the popup may close during each wait, so whatever is used after a
    // wait is either checked again or copied before it.
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await wait::EndOfFrame();
        const auto quests = GetActivityService();
        if (!quests) co_return;
        // Without this check the step would wait for the quest popup although there is nothing to
        // claim in it.
        if (!quests->HasPendingQuestsToClaim()) {
            Log::Warning("No pending quests to claim!");
            co_return;
        }
        // Daily quests come first if both groups have a reward. For example, with one daily and
        // two weekly rewards the daily page is opened; the weekly one is chosen only when no daily
        // reward is pending.
        const auto group = quests->HasPendingQuestsToClaim(QuestGroupType::Daily) ? QuestGroupType::Daily
                                                                                  : QuestGroupType::Weekly;
        co_await wait::Until([] { return bool(Popup::TryGetActive<QuestPopup>()); });
        const auto popup = Popup::TryGetActive<QuestPopup>();
        popup->OpenQuestScreen(group);
        // Gives the page that was just opened the rest of the frame before its items are read.
        co_await wait::EndOfFrame();

        // The player may have closed the popup during the wait. A missing popup or page gives an
        // empty list, which ends the step below.
        const auto page = popup ? popup->GetQuestScreen(group) : nullptr;
        const auto claimable = page ? page->GetClaimableQuests() : std::vector<Ref<QuestItem>>();
        std::string ids;
        for (const auto& item : claimable) AddToList(ids, item->Quest()->ID);
        Track("quest_complete", ids);
        if (claimable.empty()) co_return;
        const auto item = claimable.front();
        // Copied now because the item may vanish once its reward is claimed, while the id is still
        // needed for tracking after the press.
        const std::string id = item->Quest()->ID;
        co_await wait::Seconds(_waitTimeBeforeStep);
        // The item may have been destroyed during the pause before the finger appears.
        if (!item) co_return;
        // Starts as Gone, so a click is tracked only if PointAndWait reports a completed press.
        auto result = Press::Gone;
        co_await PointAndWait(system, item->ClaimObject()->GetComponentInChildren<Button>(), Look(), &result);
        if (result == Press::Done) Track("click_quest_claim_button", id);
        co_await wait::EndOfFrame();
    }

private:
    // Sends nothing unless the remote configuration has this test switched on. Callers need not
    // check it themselves.
    static void Track(const std::string& step, const std::string& quests) {
        if (GetRemoteConfiguration<ABTestingFTUE>()->Activate)
            FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), step,
                                       Json::Members{{"quest_id", quests}});
    }

    float _waitTimeBeforeStep = 0.5f;
};
DESCRIBE(ForceToClaimQuest, _waitTimeBeforeStep)

// Values for later steps

class AddTransformToStack : public AnInstantStep {
    DESCRIBED_CLASS(AddTransformToStack, ATutorialStep)

public:
    // Leaves the selected object for a later step such as SetPositionFromStack, which takes it off
    // again. What is pushed and what is popped have to agree in type and order.
    void Do(TutorialSystem& system) override { system.PushData(_transformSelector->GetTransform()); }

private:
    std::unique_ptr<ITransformSelector> _transformSelector;
};
DESCRIBE(AddTransformToStack, _transformSelector)

DESCRIBED_ENUM(Worldspace, World, Local)

class SetPositionFromStack : public ATutorialStep {
    DESCRIBED_CLASS(SetPositionFromStack, ATutorialStep)

public:
    // The object is taken off the stack, so a second step of this kind needs its own push. Its
    // position is read now and not when it was pushed, so any movement in between counts. If it is
    // null, nothing moves.
    Routine Execute(Ref<TutorialSystem> system) override {
        const auto place = system->PopData<Ref<SceneObject>>();
        if (!place) co_return;
        // The two modes differ when the objects have different parents. For example, take a place
        // at 10 under a plain parent at 100: World moves _transform to 110 on the screen's axis,
        // while Local puts it at 10 from its own parent.
        if (_worldspace == Worldspace::World)
            _transform->SetPosition(place->Position());
        else
            _transform->SetLocalPosition(place->LocalPosition());
        co_await wait::NextFrame();
    }

private:
    Ref<SceneObject> _transform;
    Worldspace _worldspace{};
};
DESCRIBE(SetPositionFromStack, _transform, _worldspace)

// Players of an older version

class SetMigrationTutorial : public AnInstantStep {
    DESCRIBED_CLASS(SetMigrationTutorial, ATutorialStep)

public:
    // Saved at once, so that the flag outlives a restart in the middle of the lesson.
    void Do(TutorialSystem&) override {
        GetSaveGameService()->MigrationHelperSave.InMigrationTutorial = _value;
        GetSaveGameService()->SaveLocalData();
    }

private:
    bool _value = false;
};
DESCRIBE(SetMigrationTutorial, _value)

// Looks up how strong the gears of a player of an older version should be, by his progress.
class SetMigrationValueInStack : public AnInstantStep {
    DESCRIBED_CLASS(SetMigrationValueInStack, ATutorialStep)

public:
    void Do(TutorialSystem& system) override {
        const auto params = GetData<GameParams>();
        // The row is that of the level after the stored one: with a stored Level of 4 it is looked
        // up for 5.
        const Converter600 row(params->Chapter(), GetData<GameVariables>()->Level + 1);
        // Ranks and levels are raised to at least 1, so a 0 in the row becomes 1 and a 7 stays 7.
        // The amounts below are passed on unchanged and may be 0.
        const auto atLeast1 = [](int value) { return std::max(value, 1); };
        // The values are matched by position: rank before level for each rarity, then the five
        // amounts. A new order of the fields in MigrationValues has to be repeated here.
        system.PushData(
            MigrationValues{atLeast1(row.CommonRank), atLeast1(row.CommonLevel), atLeast1(row.UncommonRank),
                            atLeast1(row.UncommonLevel), atLeast1(row.RareRank), atLeast1(row.RareLevel),
                            atLeast1(row.EpicRank), atLeast1(row.EpicLevel), atLeast1(row.LegendaryRank),
                            atLeast1(row.LegendaryLevel), row.CommonAmount, row.UncommonAmount,
                            row.RareAmount, row.EpicAmount, row.LegendaryAmount});
    }
};
DESCRIBE(SetMigrationValueInStack)

// Sets rank and level of the best gears to these values, even if they are lower.
class SetDeckGearRankAndLevelFromStack : public AnInstantStep {
    DESCRIBED_CLASS(SetDeckGearRankAndLevelFromStack, ATutorialStep)

public:
    // Needs the MigrationValues that SetMigrationValueInStack pushes, and takes them off the
    // stack. To use them twice, they have to be pushed twice.
    void Do(TutorialSystem& system) override {
        const auto gears = MigrationDeckCurator().GetGears(8);
        const auto values = system.PopData<MigrationValues>();
        // The index is the Order of a rarity, so the rows must stay in this sequence. A gear with
        // Order 2, for example, gets RareRank and RareLevel.
        const std::pair<int, int> byRarity[] = {{values.CommonRank, values.CommonLevel},
                                                {values.UncommonRank, values.UncommonLevel},
                                                {values.RareRank, values.RareLevel},
                                                {values.EpicRank, values.EpicLevel},
                                                {values.LegendaryRank, values.LegendaryLevel}};
        for (const auto& gear : gears) {
            const int rarity = gear->Rarity()->Order;
            // Gears whose rarity has no row, with an Order below 0 or above 4, keep their rank and
            // level.
            if (rarity < 0 || rarity >= std::ssize(byRarity)) continue;
            const auto [rank, level] = byRarity[rarity];
            GetGearService()->UpgradeSystem().SetGearRankAndLevel(*gear, rank, level);
        }
    }
};
DESCRIBE(SetDeckGearRankAndLevelFromStack)

// Texts

class SetText : public AnInstantStep {
    DESCRIBED_CLASS(SetText, ATutorialStep)

public:
    // The text is resolved when the step runs, with _textType deciding how _text is read, and is
    // written to the component once.
    void Do(TutorialSystem&) override { _textComponent->SetText(TutorialText::Resolve(_textType, _text)); }

private:
    TextType _textType{};
    Ref<Text> _textComponent;
    std::string _text;
};
DESCRIBE(SetText, _text, _textType, _textComponent)

DESCRIBED_ENUM(LogType, Info, Warning, Error)

namespace messages {  // because "Log" would hide the class Log

class Log : public AnInstantStep {
    DESCRIBED_CLASS(Log, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        switch (_logType) {
            case LogType::Info:
                // The full name is needed: inside this class a plain Log means the step itself and
                // not the logger.
                ombrik::Log::Information(_message);
                break;
            case LogType::Warning:
                ombrik::Log::Warning(_message);
                break;
            case LogType::Error:
                ombrik::Log::Error(_message);
                break;
            default:
                // Reached only with a value outside the three kinds, for instance one cast from a
                // number. Throwing keeps the message from being lost silently.
                throw OutOfRangeError("There is no kind of message " + NameOf(_logType));
        }
    }

private:
    std::string _message;
    LogType _logType{};
};
DESCRIBE(Log, _message, _logType)

}  // namespace messages

}  // namespace ombrik::FTUE
