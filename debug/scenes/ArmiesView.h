#pragma once

#include <map>

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class Image;
class RectTransform;
class ScriptableTroop;
class Text;
class UIProgressBar;

// One kind of unit: how many are left, and how healthy they are together.
class ArmyRow : public Component {
    DESCRIBED_CLASS(ArmyRow, Component)

public:
    void Begin(const ScriptableTroop& troop, bool isAlly);
    void Show(int number, double health, double maxHealth);

private:
    Ref<Image> _icon;
    Ref<Text> _count;
    Ref<UIProgressBar> _health;
    int _greatestNumber = 0;
    double _greatestHealth = 0;
};

// Shows who is winning a battle: above it which army has more health left and, on upright screens, which have
// room for that, below it the units that are left of each army.
class ArmiesView : public Component {
    DESCRIBED_CLASS(ArmiesView, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    void FitCamera();
    double Refresh(bool isAlly, const Ref<SceneObject>& column, const Ref<Text>& count);

    Ref<Camera> _battleCamera;
    Ref<SceneObject> _canvas;
    Ref<RectTransform> _table;
    Ref<UIProgressBar> _lead;
    Ref<Text> _allyCount, _enemyCount;
    Ref<SceneObject> _allies, _enemies;  // columns of rows
    Ref<ArmyRow> _allyRow, _enemyRow;
    // Keyed by the name of the kind, and whether its units are allies.
    std::map<std::pair<std::string, bool>, Ref<ArmyRow>> _rows;
    float _aspect = 0;  // of the screen when the camera was last fitted to it
};

}  // namespace ombrik
