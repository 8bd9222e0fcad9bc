#pragma once

#include <algorithm>

#include "battlefield/units/UnitFigure.h"
#include "platform/data/Format.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

// What is to be seen of an object, a line for each part. `isSorted` is for lists that use their cards again, which stand
// in any order then.
inline std::string LookOf(const SceneObject& object, const std::string& above = "", bool isSorted = false) {
    const std::string path = above + "/" + object.Name();
    const Vec3 place = object.LocalPosition(), turn = object.LocalRotation().ToEuler();
    std::string look =
        Format("{0} {1:0},{2:0} x{3:0.00} @{4:0}", path, place.X, place.Y, object.LocalScale().X, turn.Z);
    if (const auto text = object.GetComponent<Text>()) look += " " + text->Color().ToText() + text->GetText();
    if (const auto image = object.GetComponent<Image>()) {
        look += " " + image->Color().ToText() + (image->Sprite() ? image->Sprite()->Path() : "");
        if (image->FillAmount() != 1) look += Format(" {0:0.00}", image->FillAmount());
    }
    if (const auto figure = object.GetComponent<UnitFigure>()) look += Format(" {0:0}", figure->Top());
    look += "\n";
    std::vector<std::string> parts;
    for (const auto& child : object.Children()) {
        if (child->IsActive()) parts.push_back(LookOf(*child, path, isSorted));
    }
    if (isSorted) std::ranges::sort(parts);
    for (const std::string& part : parts) look += part;
    return look;
}
inline std::string SortedLookOf(const SceneObject& object) { return LookOf(object, "", true); }

}  // namespace ombrik
