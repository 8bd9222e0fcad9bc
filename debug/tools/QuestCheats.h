#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class QuestItem;
class Text;

// Developers' buttons on a quest's row.
class QuestsCheat : public Component {
    DESCRIBED_CLASS(QuestsCheat, Component)

public:
    void Add25PercentXp() const;
    void ResetQuest() const;

    void OnCreated() override;

private:
    Ref<Button> _add25PercentXpButton, _resetQuestButton;
    Ref<QuestItem> _item;  // by default the row that contains the buttons
};

// Developers' buttons on the page of all quests. They let time pass for the quests.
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
    Ref<Text> _dailyGroupText, _weeklyGroupText;  // each with the number of its quest pool
    std::string _dailyGroupInitialText, _weeklyGroupInitialText;
};

}  // namespace ombrik
