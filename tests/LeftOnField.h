/*
 * Collects the names of the root objects above all renderers that are neither transparent sprites
 * nor parts of units, so a test can compare them with the names it expects.
 */
#pragma once

#include <set>
#include <string>

#include "battlefield/units/TroopController.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/Scene.h"

namespace ombrik {

// What is seen besides scenery, gears and units, such as spells, shots and effects.
inline std::set<std::string> LeftOnField() {
    static const std::set<std::string> usual{"Armies", "Battlefield", "Board", "Gear", "Trial", "UI"};
    std::set<std::string> names;
    for (const auto& look : Scenes::FindAll<Renderer>()) {
        const auto sprite = look.As<SpriteRenderer>();
        // Only sprites can be hidden by their alpha; other renderers count whatever their colour
        // is.
        const bool isHidden = sprite && sprite->Color().A == 0;
        if (isHidden || look->Owner()->GetComponentInParent<TroopController>()) continue;
        Ref<SceneObject> object = look->Owner();
        while (object->Parent()) object = object->Parent();
        // A spell with several renderers gives one name, that of its root.
        if (!usual.contains(object->Name())) names.insert(object->Name());
    }
    return names;
}

}  // namespace ombrik
