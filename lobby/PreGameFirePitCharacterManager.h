#pragma once

#include <set>
#include <vector>

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class RectTransform;
class ScriptableTroop;
class SpriteRenderer;
class Sprite;

// A spell of the deck, as a picture.
class PreGameFirePitDisplaySpell : public Component {
    DESCRIBED_CLASS(PreGameFirePitDisplaySpell, Component)

public:
    void SetIcon(const Ref<Sprite>& icon);

private:
    Ref<SpriteRenderer> _iconRenderer;
};

// The units and spells of the current deck around a fire, in the lobby. The units are puppets: they only move, and no side
// knows them.
class PreGameFirePitCharacterManager : public Component {
    DESCRIBED_CLASS(PreGameFirePitCharacterManager, Component)

public:
    // Two spots opposite each other. The right one always mirrors the left one.
    struct Reflection {
        DESCRIBED_RECORD(Reflection)
        Ref<SceneObject> LeftSideTransform, RightSideTransform;
    };

    static Ref<PreGameFirePitCharacterManager> Instance();
    void SetEnable(bool isEnabled) { Owner()->SetActive(isEnabled); }
    void SetEnableChildren(bool isEnabled);
    // The fire and the battlefield behind it, which pages that cover them needn't draw.
    static void ShowEnvironment(bool isShown);
    // Leaves out all spells if one would look out from behind one of these elements.
    void HideSpellsBehind(const std::vector<Ref<RectTransform>>& covers) const;

    void OnCreated() override;
    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    void Refresh();
    void Mirror() const;
    void HangSpells() const;
    void Sort();
    void SpawnPuppet(const ScriptableTroop& troop);

    std::vector<Ref<SceneObject>> _allSpawns;  // the first one is for the tallest unit
    std::vector<Reflection> _reflections;
    Ref<PreGameFirePitDisplaySpell> _spellDisplayPrefab;
    float _spellScaleFront = 0.8f, _spellScaleBack = 1;
    // The middle of the arc on which spells hang. If null, they stand on the spots of units.
    Ref<SceneObject> _spellArc;
    float _arcRadius = 1, _arcStep = 30;
    std::vector<Ref<SceneObject>> _puppets, _spells;
};

}  // namespace ombrik
