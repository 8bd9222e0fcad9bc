#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class QuestItem;
class Text;

// Buttons of developers on a quest's row.
class QuestsCheat : public Component {
    DESCRIBED_CLASS(QuestsCheat, Component)

public:
    void Add25PercentXp() const;
    void ResetQuest() const;

    void OnCreated() override;

private:
    Ref<Button> _add25PercentXpButton, _resetQuestButton;
    Ref<QuestItem> _item;  // by default the row above it
};

// Those on the page of all quests, which let time pass for them.
class QuestsMainCheat : public Component {
    DESCRIBED_CLASS(QuestsMainCheat, Component)

public:
    void Set5SecondsToTheEnd() const;
    void ResetAllQuests() const;
    void AdvanceOneDay() const;
    void AdvanceOneHour() const;

    void OnFirstFrame() override;

private:
    void UpdateGroupTexts() const;

    Ref<Button> _set5SecondsToTheEnd, _resetAllQuests, _advanceOneDay, _advanceOneHour;
    Ref<Text> _dailyGroupText, _weeklyGroupText;  // with the number of the pool behind them
    std::string _dailyGroupInitialText, _weeklyGroupInitialText;
};

}  // namespace ombrik
