#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;
class WorldText;

// Something that a page of the gallery shows on a battlefield. The battlefield is loaded and unloaded with it.
class BattleShow : public Component {
    DESCRIBED_CLASS(BattleShow, Component)

public:
    void OnFirstFrame() override;

protected:
    virtual Routine Play() = 0;
    Ref<SceneObject> Write(const std::string& text, Vec3 place) const;
    // The visible part between the title and the buttons: lowest and highest y.
    static Vec2 VisibleHeights();

private:
    Routine Begin();

    Ref<WorldText> _label;
};

// All units, one sheet at a time: on both sides they walk, strike, shoot, cast and die.
class UnitsShow : public BattleShow {
    DESCRIBED_CLASS(UnitsShow, BattleShow)

protected:
    Routine Play() override;

private:
    std::size_t FillSheet(std::size_t first);
    void Place(const Ref<ScriptableTroop>& troop, bool isAlly, Vec3 place);

    std::vector<Ref<ScriptableTroop>> _troops;
    std::vector<Ref<TroopController>> _shown;
    std::vector<Ref<SceneObject>> _names;
};

// One spell after the other, on straw targets.
class SpellsShow : public BattleShow {
    DESCRIBED_CLASS(SpellsShow, BattleShow)

protected:
    Routine Play() override;

private:
    Ref<WorldText> _name;
};

// Units in every state: frozen, stunned, burning and so on.
class StatesShow : public BattleShow {
    DESCRIBED_CLASS(StatesShow, BattleShow)

protected:
    Routine Play() override;
};

}  // namespace ombrik
