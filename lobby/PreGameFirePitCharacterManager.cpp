/*
 * Builds a display of the current deck and places it on fixed spots around the fire. Each equip,
 * unequip or swap leads to Refresh, which destroys the old objects, makes a puppet or a spell
 * picture for each gear that is to be seen, and lets Sort arrange them. Sort relies on _puppets
 * and _spells being complete, so it comes last. Apart from that, Mirror keeps paired transforms
 * symmetrical every frame, and HideSpellsBehind switches the spells according to the elements that
 * a page passes in.
 */
#include "lobby/PreGameFirePitCharacterManager.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/Puppet.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/draw/Affine.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/ui/RectTransform.h"
#include "run/generation/ChapterSetupController.h"

namespace ombrik {

DESCRIBE(PreGameFirePitDisplaySpell, _iconRenderer)
DESCRIBE(PreGameFirePitCharacterManager::Reflection, LeftSideTransform, RightSideTransform)
DESCRIBE(PreGameFirePitCharacterManager, _allSpawns, _reflections, _spellDisplayPrefab, _spellScaleFront,
         _spellScaleBack, (_spellArc, Optional), _arcRadius, _arcStep)

namespace {

Ref<PreGameFirePitCharacterManager> instance;

// Measures from the lowest to the highest sprite edge relative to the object. Both limits start at
// 0, so the object's own position always counts: a single sprite from 2 to 4 above it gives 4, not
// 2. Without sprites the height is 0.
float VisibleHeight(const SceneObject& object) {
    float lowest = 0, highest = 0;
    for (const auto& renderer : object.GetComponentsInChildren<SpriteRenderer>()) {
        if (!renderer->Sprite()) continue;
        const float middle = renderer->Owner()->Position().Y - object.Position().Y;
        // The absolute value keeps the half height positive for sprites that are flipped by a
        // negative scale.
        const float half = renderer->Size().Y * std::abs(renderer->Owner()->Scale().Y) / 2;
        lowest = std::min(lowest, middle - half);
        highest = std::max(highest, middle + half);
    }
    return highest - lowest;
}

}  // namespace

void PreGameFirePitDisplaySpell::SetIcon(const Ref<Sprite>& icon) { _iconRenderer->SetSprite(icon); }

Ref<PreGameFirePitCharacterManager> PreGameFirePitCharacterManager::Instance() { return instance; }

void PreGameFirePitCharacterManager::OnCreated() {
    // The first instance stays in charge; a later one removes its own object.
    if (instance) return Destroy(Owner());
    instance = this;
}

void PreGameFirePitCharacterManager::SetEnableChildren(bool isEnabled) {
    for (const auto& child : Owner()->Children()) child->SetActive(isEnabled);
}

void PreGameFirePitCharacterManager::ShowEnvironment(bool isShown) {
    if (const auto battlefield = ChapterSetupController::Instance())
        battlefield->SetEnableEnvironment(isShown);
    // Only the children are switched, so the fire's own object stays as it is.
    if (const auto fire = Instance()) fire->SetEnableChildren(isShown);
}

void PreGameFirePitCharacterManager::OnFirstFrame() {
    auto& deck = GetGearService()->Deckbuilding();
    deck.onEquip.Add(this, [this](EquipEvent) { Refresh(); });
    deck.onUnequip.Add(this, [this](EquipEvent) { Refresh(); });
    deck.onSwap.Add(this, [this](EquipEvent, EquipEvent) { Refresh(); });
    Refresh();
}

void PreGameFirePitCharacterManager::LateUpdate() { Mirror(); }

void PreGameFirePitCharacterManager::Mirror() const {
    for (const Reflection& pair : _reflections) {
        const Vec3 left = pair.LeftSideTransform->LocalPosition();
        // Mirrors in local space, about the parent's origin: a left side at X = -2 puts the right
        // side at X = 2, with the same Y and Z.
        pair.RightSideTransform->SetLocalPosition({-left.X, left.Y, left.Z});
    }
}

void PreGameFirePitCharacterManager::Refresh() {
    for (auto* shown : {&_puppets, &_spells}) {
        // The exchange empties the member list before its objects are destroyed. If there is no
        // deck, both lists therefore stay empty.
        for (const auto& object : std::exchange(*shown, {})) Destroy(object);
    }
    const auto* deck = GetGearService()->Deckbuilding().CurrentDeck();
    if (!deck) return;
    for (const auto& gear : deck->GetDeck()) {
        const auto& definition = *gear->GearSettings;
        if (const auto troop = definition.AssociatedCharacter()) {
            // A hidden troop is left out altogether; the continue keeps it from being shown as a
            // spell instead.
            if (!troop->HideFromFirePit) SpawnPuppet(*troop);
            continue;
        }
        const auto spell = Instantiate(_spellDisplayPrefab, Owner());
        spell->SetIcon(definition.Icon);
        _spells.push_back(spell->Owner());
    }
    Sort();
}

void PreGameFirePitCharacterManager::SpawnPuppet(const ScriptableTroop& troop) {
    _puppets.push_back(MakePuppet(troop));
    _puppets.back()->SetParent(Owner(), false);
}

// Puts the tallest units on the first spots, and spells on the remaining ones.
void PreGameFirePitCharacterManager::Sort() {
    // Right sides also take their Y from the left ones, so they are brought up to date before the
    // heights of the spots are read below.
    Mirror();
    // Being stable, the sort keeps units of equal height in the order of the deck.
    std::ranges::stable_sort(_puppets, std::greater(),
                             [](const auto& puppet) { return VisibleHeight(*puppet); });
    // Puppets come first in this list, so an index below _puppets.size() is always a unit. Spells
    // join only if there is no arc for them.
    auto all = _puppets;
    if (_spellArc)
        HangSpells();
    else
        all.insert(all.end(), _spells.begin(), _spells.end());
    const auto height = [](const auto& spot) { return spot->Position().Y; };
    const auto [lowest, highest] = std::ranges::minmax_element(_allSpawns, {}, height);
    // Objects beyond the number of spots keep the parent they were given when made. Without any
    // spots the body never runs, so the end iterators above aren't dereferenced.
    for (std::size_t i = 0; i < std::min(all.size(), _allSpawns.size()); ++i) {
        all[i]->SetParent(_allSpawns[i], false);
        if (i < _puppets.size()) continue;
        const float range = height(*highest) - height(*lowest);
        // The lowest spot counts as the front and the highest as the back. With spots from Y = -1
        // to 3, one at Y = 1 gives 0.5, and so a scale of 0.9 between 0.8 and 1. If all spots are
        // level, the front scale is used.
        const float back = range > 0 ? (height(_allSpawns[i]) - height(*lowest)) / range : 0;
        const float scale = std::lerp(_spellScaleFront, _spellScaleBack, back);
        all[i]->SetLocalScale({scale, scale, 1});
    }
}

void PreGameFirePitCharacterManager::HideSpellsBehind(const std::vector<Ref<RectTransform>>& covers) const {
    const auto view = CameraManager2D::Instance();
    if (!view) return;
    const auto camera = view->Cam();
    const auto isBehind = [&](const Ref<SceneObject>& spell) {
        const auto icon = spell->GetComponentInChildren<SpriteRenderer>(true);
        const float reach = icon->Size().X * std::abs(icon->Owner()->Scale().X) / 2;
        const Vec3 middle = spell->Position() + Vec3{0, camera->GroundShift(Owner()->Position().Y), 0};
        // Four points stand for the whole icon, and half its width serves as the reach in the
        // vertical direction too.
        const Vec3 edges[] = {middle + Vec3{-reach, 0, 0}, middle + Vec3{reach, 0, 0},
                              middle + Vec3{0, -reach, 0}, middle + Vec3{0, reach, 0}};
        return std::ranges::any_of(covers, [&](const auto& cover) {
            return std::ranges::any_of(edges, [&](Vec3 edge) {
                return cover->ContainsScreenPoint(Vec2::Of(camera->WorldToScreen(edge)));
            });
        });
    };
    // Spells that are hidden already are tested as well, so they return as soon as none is
    // covered. An empty list of covers shows them all.
    const bool areShown = std::ranges::none_of(_spells, isBehind);
    for (const auto& spell : _spells) spell->SetActive(areShown);
}

// The arc is centred, however many spells there are.
void PreGameFirePitCharacterManager::HangSpells() const {
    // Angles are spread evenly about 90: three spells with a step of 30 get 120, 90 and 60, and a
    // single one gets 90. With no spells the loop doesn't run and this value goes unused.
    const float first = 90 + _arcStep * static_cast<float>(_spells.size() - 1) / 2;
    for (std::size_t i = 0; i < _spells.size(); ++i) {
        const Affine turn = Affine::Turned(first - _arcStep * static_cast<float>(i));
        _spells[i]->SetParent(_spellArc, false);
        _spells[i]->SetLocalPosition(turn.Apply({_arcRadius, 0}));
    }
}

}  // namespace ombrik
