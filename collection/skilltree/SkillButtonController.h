/*
 * Declares the button for one tree node and the config that holds its looks. The owner calls
 * Setup, then Initialize, and afterwards RefreshStatus whenever the node's status may have
 * changed. A node gives either a skill amount or a bundle, and the private Show methods follow
 * that split.
 */
#pragma once

#include <functional>
#include <vector>

#include "collection/skilltree/SkillTreeManager.h"
#include "platform/scene/AuthoredEvent.h"

namespace ombrik {

class Button;
class Image;
class PurchaseButton;
class SkillRewardContainer;
class SkillTreeRow;
class Text;

// How the nodes of each stat look.
class SkillTreeButtonConfig : public Asset {
    DESCRIBED_CLASS(SkillTreeButtonConfig, Asset)

public:
    // One look, found by AssociatedSkill and not by a rarity. If two lines name the same skill,
    // the first is used.
    struct SkillBackgroundPerRarity {
        DESCRIBED_RECORD(SkillBackgroundPerRarity)
        Ref<ScriptableSkill> AssociatedSkill;
        Ref<Sprite> Background, Outline;
        Color PriceBackgroundColor, GlowBackgroundColor, OutlineColor;
    };
    std::vector<SkillBackgroundPerRarity> BackgroundPerRarities;
    // These three are used for all nodes that hold a bundle, whatever the bundle contains.
    Ref<Sprite> StepBackground;
    Color StepPriceBackgroundColor, StepGlowBackgroundColor;
};

// A node of the tree on the screen: what it gives, what it costs, and whether it is the next one.
class SkillButtonController : public Component {
    DESCRIBED_CLASS(SkillButtonController, Component)

public:
    // Current is the one status in which a node can be bought; OnPressed and Refresh both depend
    // on that.
    enum class Status { Obtained, Current, Locked };
    struct SkillButtonCoords {
        int Column = 0;
        int Index = 0;  // the row
    };
    using GetStatus = std::function<Status(SkillButtonCoords)>;

    void Setup(GetStatus getStatus, const Ref<SkillTreeRow>& row);  // call this first
    void Initialize(const SkillTreeManager::SkillTreeEntry& node, SkillButtonCoords coords);
    void RefreshStatus();

    Status ButtonStatus() const { return _status; }
    bool IsObtained() const { return _status == Status::Obtained; }
    bool CanAfford() const;
    const SkillTreeManager::SkillTreeEntry& SkillEntry() const { return _skillEntry; }
    const Ref<CurrencySO>& Currency() const { return _currency; }
    const Ref<SkillTreeRow>& SkillTreeRowOwner() const { return _skillTreeRowOwner; }
    const Ref<ombrik::Button>& Button() const { return _button; }
    Vec2 GetRewardIconPositionForStep(int content) const;

    // Raised at the end of a successful purchase, with the coordinates of the node that was
    // bought.
    Event<Ref<SkillButtonController>, SkillButtonCoords> onSkillBought;

private:
    using Containers = std::vector<Ref<SkillRewardContainer>>;

    void ShowBundle(const SkillTreeBundle& bundle);
    void ShowStat();
    void ApplyImprovedLook() const;
    void Refresh();
    void ValueChanged(bool canAfford) const;
    void OnPressed(bool succeeded);
    void Unlock(const SkillTreeManager::SkillTreeEntry& node);

    std::vector<Ref<Image>> _icons, _iconsBG;
    std::vector<Ref<Text>> _incrementTexts;
    Ref<SkillTreeButtonConfig> _buttonConfig;
    Ref<ombrik::Button> _button;
    Ref<PurchaseButton> _purchaseButton;
    Ref<CurrencySO> _currency;
    Ref<SceneObject> _notBoughtParent, _boughtParent, _lockedParent;
    // Parallel lists: the same index means the same content of the bundle in each. They may differ
    // in length.
    Containers _ownedSkillRewardContainers, _notOwnedSkillRewardContainers, _lockedSkillRewardContainers;
    Ref<Text> _addedValue;  // this and all members below may be null or empty
    std::vector<Ref<SceneObject>> _oldUIToDisable, _newUIToEnable;
    std::vector<Ref<Image>> _priceBackground, _glowBackground, _newBackgrounds, _strokes, _colorUpdatables;
    AuthoredEvent<> _unlockedCallback;

    // Locked until Initialize asks the delegate, so an unfilled button can't be taken for one that
    // is for sale.
    Status _status = Status::Locked;
    Ref<SkillTreeRow> _skillTreeRowOwner;
    // A copy, so it stays valid when the manager builds its list of nodes again.
    SkillTreeManager::SkillTreeEntry _skillEntry;
    SkillButtonCoords _coords;
    GetStatus _getStatusDelegate;
    // Assigning a new connection in Initialize ends the former one, so a reused button isn't told
    // twice.
    ScopedConnection _affordable;
};

}  // namespace ombrik
