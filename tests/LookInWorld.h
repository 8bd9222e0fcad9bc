/*
 * Writes trees of world objects as text for comparison. A recursive walk collects the lines in a
 * multiset, which sorts them and keeps equal ones, so the order of objects and children has no
 * influence but a duplicate does.
 */
#pragma once

#include <set>

#include "platform/data/Format.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

inline void Describe(const SceneObject& part, int order, std::multiset<std::string>& lines) {
    // A group's order replaces the inherited one for this part and all below it: a group of 2
    // inside a group of 5 gives 2, not 7.
    if (const auto group = part.GetComponent<SortingGroup>()) order = group->SortingOrder();
    std::string look;
    if (const auto picture = part.GetComponent<SpriteRenderer>(); picture && picture->Sprite())
        look = Format("{0} {1} {2:0.00}", picture->Sprite()->Path(), picture->Color().ToText(),
                      picture->Properties().GetFloat("_GreyscaleBlend"));
    if (const auto text = part.GetComponent<WorldText>()) look = text->GetText() + text->Color().ToText();
    const Vec3 place = part.Position();
    // A part without picture or text gives no line, but its children are still visited.
    if (!look.empty())
        lines.insert(Format("{0:0.00}, {1:0.00} x{2:0.00} order {3}: {4}\n", place.X, place.Y, part.Scale().X,
                            order, look));
    for (const auto& child : part.Children())
        if (child->IsActive()) Describe(*child, order, lines);
}

// What is to be seen of objects in the world, a line for each picture and text, wherever in their trees it is.
inline std::string LookInWorld(const std::vector<Ref<SceneObject>>& objects) {
    std::multiset<std::string> lines;
    for (const auto& object : objects) Describe(*object, 0, lines);
    std::string look;
    for (const std::string& line : lines) look += line;
    return look;
}

}  // namespace ombrik
