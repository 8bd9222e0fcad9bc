#pragma once

#include <string_view>

#include "platform/content/TemplateReader.h"
#include "platform/data/Json.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// An object in the active scene from content that a test writes down:
//     MakeObject(R"({"Rotator": {"rotation": [0, 0, 90]}})")
inline Ref<SceneObject> MakeObject(std::string_view content) {
    const auto tree = TemplateReader().Read(Json::Parse(content), "object");
    return Instantiate(Ref(tree.get()));
}

}  // namespace ombrik
