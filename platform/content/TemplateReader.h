#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/JsonReader.h"

namespace ombrik {

class Component;
class Scene;
class SceneObject;

// Builds object trees from content. One node is one JSON object:
//
//     {
//         "name": "Title",
//         "active": false,
//         "rect": "top 600x80 0,-20",      // in the UI; in the world "position", "rotation", "scale"
//         "use": "ui/Button",              // begins as a copy of that template
//         "text": "Hello",                 // sets what the template exposes under this name
//         "parts": {"Icon": {...}},        // changes below, by the name or the path of the object
//         "CanvasGroup": {"alpha": 0.5},   // a component by its class
//         "Image": "icons/Coin",           // the same, with its first member
//         "children": [...]
//     }
//
// A template says what it exposes: {"text": "Label/Text.text", "key": "Label/Translator", "items":
// "List.children"} stand for a member of a component, a whole component and what else an object has;
// "Left.scale & Right.scale" for both.
//
// A member that refers to an object or component names it: "Title" is the object of that name, or a component
// of that class, that is nearest, "ui/Button" another template. References that content leaves out are bound
// by their own name: `_canvasGroup` to the CanvasGroup beside it, `_closeButton` to the object "CloseButton"
// below.
class TemplateReader : public ReferenceResolver {
public:
    std::unique_ptr<SceneObject> Read(const Json& json, const std::string& defaultName);
    // The same, but `root` is set before members are read, since those may lead back to it.
    void Read(const Json& json, const std::string& defaultName, std::unique_ptr<SceneObject>& root);
    static void ReadScene(const Json& json, Scene& scene);

    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override;
    static Object* ResolveAsset(const std::string& path, const ReferenceType& type, JsonReader& reader);

    // Lets content write a member of objects in place of the class of a component, as a static object of that
    // class's source file.
    struct ShortName {
        ShortName(std::string_view name, const Type& (*type)());
    };

private:
    struct Pending {  // members to read once all objects are there
        Component* Target;
        std::string Place;
        std::string Member;  // empty: `Value` holds several members, or a value for the first one
        const Json* Value;
    };

    std::unique_ptr<SceneObject> ReadNode(const Json& json, const std::string& defaultName,
                                          const std::string& place);
    void ReadInto(SceneObject& object, const Json& json, const std::string& place);
    using Names = std::map<std::string, std::string>;
    void ReadEntry(SceneObject& object, const std::string& name, const Json& value, const std::string& place,
                   const Names* exposed = nullptr);
    void ReadPart(SceneObject& object, const std::string& name, const Json& changes,
                  const std::string& place);
    void ReadExposed(SceneObject& object, const std::string& target, const Json& json,
                     const std::string& place);
    void ReadMembers();
    void BindByName();
    Object* Search(SceneObject& from, const std::string& name, const ReferenceType& type) const;

    Component* _current = nullptr;  // whose members are being read
    std::vector<Pending> _pending;
    // With their places in the content.
    std::vector<std::pair<SceneObject*, std::string>> _positioned;
    std::vector<std::pair<Component*, std::string>> _new;  // written out here
};

}  // namespace ombrik
