/*
 * Collects the texts of an object in the world, and shortens names of gears to the words that
 * drawings use.
 */
#include "playtest/seen/BoardWords.h"

#include "common/names/ItemNames.h"
#include "platform/data/Split.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"
#include "playtest/seen/Sight.h"

namespace ombrik {

std::string TextsInWorld(const SceneObject& object) {
    std::string all;
    for (const auto& text : object.GetComponentsInChildren<WorldText>())
        if (!text->GetText().empty()) AddToList(all, Plain(text->GetText()), " ");
    return all;
}

std::string WordFor(ItemNames gear) {
    const std::string name = NameOf(gear);
    // A name such as GearX becomes X; one without the prefix stays whole.
    return name.starts_with("Gear") ? name.substr(4) : name;
}

}  // namespace ombrik
