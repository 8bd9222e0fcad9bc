/*
 * Turns the JSON of a template or a scene into a tree of scene objects, in two passes. The first
 * builds the objects and adds their components, and queues the components' values in _pending. The
 * second, ReadMembers, reads those values when the whole tree stands, so that a reference can name
 * an object written further down; references that no entry has set are then bound by the names of
 * members. The queues hold pointers into the JSON and the tree, so both must live until
 * ReadMembers is done. The names that templates expose are cached for all readers until a reset.
 */
#include "platform/content/TemplateReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "platform/content/Assets.h"
#include "platform/content/ContentFile.h"
#include "platform/data/Describe.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneTree.h"

namespace ombrik {

namespace {

// An empty place is the root of the file; the message then stands without a prefix.
[[noreturn]] void Fail(const std::string& place, std::string_view message) {
    throw JsonError(place.empty() ? std::string(message) : fmt::format("{}: {}", place, message));
}

std::string Below(const std::string& place, std::string_view name) {
    return place.empty() ? std::string(name) : fmt::format("{}.{}", place, name);
}

// Reads a plain value with the place in its errors.
template <class T>
T ReadValue(const Json& json, const std::string& place) {
    T value{};
    try {
        JsonReader reader;
        ValueTypeOf<T>().Read(&value, json, reader);
    } catch (const Error& error) {
        // The reader was given no place, so it is added here, and any Error leaves as a JsonError.
        Fail(place, error.what());
    }
    return value;
}

// Two or three numbers, or one for all of them.
Vec3 ReadVector(const Json& json, float depth, bool isUniform, const std::string& place) {
    // Used for scales: 2 gives {2, 2, 2}, whereas [2, 3] takes the depth of 1 as its third number
    // and gives {2, 3, 1}.
    if (isUniform && json.IsNumber()) {
        const float value = ReadValue<float>(json, place);
        return {value, value, value};
    }
    const auto numbers = ReadValue<std::vector<float>>(json, place);
    if (numbers.size() != 2 && numbers.size() != 3) Fail(place, "expected two or three numbers");
    return {numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : depth};
}

Quaternion ReadRotation(const Json& json, const std::string& place) {
    // A single number turns about the z axis: 90 means the same as [0, 0, 90].
    if (json.IsNumber()) return Quaternion::FromEuler({0, 0, ReadValue<float>(json, place)});
    return Quaternion::FromEuler(ReadVector(json, 0, false, place));
}

// Types are compared by address, so a component of a derived class doesn't count as a match.
Component* FindComponent(SceneObject& object, const Type& type) {
    for (const auto& component : object.Components()) {
        if (&component->GetType() == &type) return component.get();
    }
    return nullptr;
}

// A local static exists from its first use on, so names can be registered during static
// initialization in whatever order the source files come. It keeps functions instead of types: a
// type is asked for only when its name is looked up.
std::map<std::string, const Type& (*)(), std::less<>>& ShortNames() {
    static std::map<std::string, const Type& (*)(), std::less<>> names;
    return names;
}

// Short names go before class names. A class that is no component gives null, as an unknown name
// does, and ReadEntry then reports both in the same way.
const Type* ComponentType(std::string_view name) {
    if (const auto found = ShortNames().find(name); found != ShortNames().end()) return &found->second();
    const Type* type = Type::Find(name);
    return type && type->Is(Component::StaticType()) ? type : nullptr;
}

// Entries of a node that aren't components.
constexpr std::array<const char*, 12> Entries = {"name",     "active",   "tag",     "layer",
                                                 "position", "rotation", "scale",   "children",
                                                 "parts",    "use",      "exposes", "rect"};

// Collects what could stand in place of the wrong name: fixed entries, short names, names exposed
// by the used template, if there is one, and all component classes.
std::string NearestEntry(std::string_view wrong, const std::map<std::string, std::string>* exposed) {
    std::vector<std::string> names(Entries.begin(), Entries.end());
    for (const auto& [name, type] : ShortNames()) names.push_back(name);
    if (exposed) {
        for (const auto& [name, target] : *exposed) names.push_back(name);
    }
    for (const Type* type : Type::DerivedFrom(Component::StaticType())) names.push_back(type->Name());
    return DidYouMean(wrong, names);
}

// "label" equals "Label", but "okButton" doesn't equal "OKButton", because the second letter
// differs in case.
bool EqualExceptFirstCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && !a.empty() && std::tolower(a[0]) == std::tolower(b[0]) &&
           a.substr(1) == b.substr(1);
}

// The first object below whose name is that of a member, or its first fitting component.
Object* FindNamed(SceneObject& parent, std::string_view member, const ReferenceType& type) {
    // Goes depth first: everything below one child is tried before the next child. An object goes
    // before its own components, and one that has the right name but nothing fitting doesn't end
    // the search.
    for (const auto& child : parent.Children()) {
        if (EqualExceptFirstCase(child->Name(), member)) {
            if (type.Accepts(child.get())) return child.get();
            for (const auto& component : child->Components()) {
                if (type.Accepts(component.get())) return component.get();
            }
        }
        if (Object* found = FindNamed(*child, member, type)) return found;
    }
    return nullptr;
}

// The component of the same object whose class has the name of the member.
Object* FindBeside(const Component& component, std::string_view member, const ReferenceType& type) {
    for (const auto& other : component.Owner()->Components()) {
        if (EqualExceptFirstCase(other->GetType().Name(), member) && type.Accepts(other.get()))
            return other.get();
    }
    return nullptr;
}

// What templates expose, by the template's path: name -> "Object/Component.member".
std::map<std::string, std::map<std::string, std::string>>& Exposed() {
    static std::map<std::string, std::map<std::string, std::string>> exposed;
    return exposed;
}

const std::map<std::string, std::string>& ExposedBy(const std::string& path) {
    const auto found = Exposed().find(path);
    if (found != Exposed().end()) return found->second;
    const Json json = ReadContentFile(path + ".json");
    // The entry is made before the recursion, so templates that use each other in a circle find it
    // and stop. The recursion adds to the same map, which leaves this reference valid, as std::map
    // doesn't move its elements.
    auto& names = Exposed()[path];
    // A template that begins as a copy of another exposes that one's names too.
    if (const Json* used = json.Find("use")) names = ExposedBy(used->AsString());
    if (const Json* own = json.Find("exposes")) {
        // Own names come after those of the used template, so a name that both expose leads to the
        // target given here.
        for (const auto& [name, target] : own->AsObject()) names[name] = target.AsString();
    }
    return names;
}

// Templates that can be referred to, but not copied yet.
std::vector<const SceneObject*> unfinished;

// The cache repeats what the files say; if it outlived a reset, a changed file would keep its old
// exposed names.
const ResetHook reset([] { Exposed().clear(); });

}  // namespace

TemplateReader::ShortName::ShortName(std::string_view name, const Type& (*type)()) {
    // emplace leaves an existing entry as it is, so the first type registered under a name stays.
    ShortNames().emplace(name, type);
}

std::unique_ptr<SceneObject> TemplateReader::Read(const Json& json, const std::string& defaultName) {
    std::unique_ptr<SceneObject> root;
    Read(json, defaultName, root);
    return root;
}

// Hands the root to the caller before any member is read, so that a reference leading back to this
// template can already be given the object. Until the members are read it stands in the unfinished
// list, which keeps ReadNode from copying it.
void TemplateReader::Read(const Json& json, const std::string& defaultName,
                          std::unique_ptr<SceneObject>& root) {
    root = ReadNode(json, defaultName, {});
    unfinished.push_back(root.get());
    try {
        ReadMembers();
    } catch (...) {
        // Reads can nest, and each takes off its own entry at the end. That must happen on an
        // error too, or the list would keep a pointer to a tree that may be gone.
        unfinished.pop_back();
        throw;
    }
    unfinished.pop_back();
}

void TemplateReader::ReadScene(const Json& json, Scene& scene) {
    const Json* roots = json.Find("scene");
    if (!roots || !roots->IsArray()) throw JsonError("a scene is {\"scene\": [objects]}");
    // All roots are read as children of one, so that they can refer to each other.
    TemplateReader reader;
    SceneObject holder;
    std::size_t index = 0;
    for (const Json& each : roots->AsArray()) {
        SceneTree::Attach(reader.ReadNode(each, "Object", fmt::format("scene[{}]", index++)), &holder,
                          nullptr);
    }
    // Has to run while the roots still hang below the holder, since Resolve climbs through the
    // parents to get from one root to another. Only afterwards do they move to the scene, so a
    // mistake in the file leaves the scene without any of them.
    reader.ReadMembers();
    while (holder.ChildCount() > 0) SceneTree::Attach(SceneTree::Detach(*holder.Child(0)), nullptr, &scene);
}

std::unique_ptr<SceneObject> TemplateReader::ReadNode(const Json& json, const std::string& defaultName,
                                                      const std::string& place) {
    if (!json.IsObject()) Fail(place, fmt::format("expected an object, found {}", json.KindText()));
    std::unique_ptr<SceneObject> object;
    if (const Json* used = json.Find("use")) {
        const std::string path = ReadValue<std::string>(*used, Below(place, "use"));
        try {
            const auto used = Assets::Load<SceneObject>(path);
            // While members are being read, a circle of references can lead back to a template
            // that isn't complete. A copy made now would lack the members still to come, so this
            // is an error.
            if (std::ranges::find(unfinished, used.Get()) != unfinished.end())
                throw JsonError(path + " refers to something that begins as its copy");
            object = SceneTree::Copy(*used);
        } catch (const ContentError&) {
            // Already names the file where the mistake is, so it passes unchanged. Other errors,
            // such as the one thrown above, get the place of this "use".
            throw;
        } catch (const Error& error) {
            Fail(Below(place, "use"), error.what());
        }
    } else {
        object = std::make_unique<SceneObject>();
        // Just a start for a fresh object: a "name" entry replaces it in ReadInto.
        object->SetName(defaultName);
    }
    ReadInto(*object, json, place);
    return object;
}

void TemplateReader::ReadInto(SceneObject& object, const Json& json, const std::string& place) {
    const Json* used = json.Find("use");
    const auto* exposed = used ? &ExposedBy(used->AsString()) : nullptr;
    for (const auto& [name, value] : json.AsObject()) {
        if (name == "use" || name == "exposes") continue;
        const std::string here = Below(place, name);
        // Exposed names go before the usual entries: if the used template exposes "scale", that
        // entry changes the exposed target and not the scale of this object.
        if (exposed && exposed->contains(name))
            ReadExposed(object, exposed->at(name), value, here);
        else
            ReadEntry(object, name, value, here, exposed);
    }
}

// Serves whole nodes, parts of used templates and exposed targets alike. The exposed names are
// needed only for the hint in the error.
void TemplateReader::ReadEntry(SceneObject& object, const std::string& name, const Json& value,
                               const std::string& here, const Names* exposed) {
    if (name == "name") {
        object.SetName(ReadValue<std::string>(value, here));
    } else if (name == "active") {
        object.SetActive(ReadValue<bool>(value, here));
    } else if (name == "tag") {
        object.SetTag(ReadValue<std::string>(value, here));
    } else if (name == "layer") {
        object.SetLayer(ReadValue<int>(value, here));
    } else if (name == "position") {
        object.SetLocalPosition(ReadVector(value, 0, false, here));
        // Whether a position is allowed depends on Placement(), which a later entry may still
        // change. ReadMembers therefore checks it when the tree is complete, and the place is kept
        // for its message.
        _positioned.emplace_back(&object, here);
    } else if (name == "rotation") {
        object.SetLocalRotation(ReadRotation(value, here));
    } else if (name == "scale") {
        object.SetLocalScale(ReadVector(value, 1, true, here));
    } else if (name == "children") {
        if (!value.IsArray()) Fail(here, "expected a list of objects");
        std::size_t index = 0;
        for (const Json& child : value.AsArray()) {
            // ReadNode is done with a child before the child gets its parent, so a name above it
            // couldn't be found yet. This is why component values wait.
            SceneTree::Attach(ReadNode(child, "Object", fmt::format("{}[{}]", here, index++)), &object,
                              nullptr);
        }
    } else if (name == "parts") {
        if (!value.IsObject()) Fail(here, "expected changes by the names of the objects");
        for (const auto& [part, changes] : value.AsObject())
            ReadPart(object, part, changes, Below(here, part));
    } else if (const Type* type = ComponentType(name)) {
        // A used template may have brought the component already.
        Component* component = FindComponent(object, *type);
        if (!component) {
            component = object.AddComponent(*type).Get();
            // Only components added here are bound by name later; those that came with a copied
            // template are left alone by BindByName.
            _new.emplace_back(component, here);
        }
        // The empty member name means that the value describes the whole component. ReadExposed
        // queues single members by their name.
        _pending.push_back({component, here, {}, &value});
    } else {
        std::string hint = NearestEntry(name, exposed);
        // The place equals the name only at the root of a file. An asset that lacks its "type" is
        // read as a template and ends here, hence this hint when no similar name is known.
        if (hint.empty() && here == name) hint = "; the file of an asset begins with its \"type\"";
        Fail(here, "neither a component nor anything else that an object has" + hint);
    }
}

void TemplateReader::ReadPart(SceneObject& object, const std::string& name, const Json& changes,
                              const std::string& place) {
    const auto part = name.find('/') == std::string::npos ? object.FindBelow(name) : object.Find(name);
    if (!part) Fail(place, "the template has no such object");
    if (!changes.IsObject()) Fail(place, "expected an object");
    // Exposed names aren't passed on, so keys in a part are taken as plain entries or components.
    for (const auto& [key, value] : changes.AsObject()) ReadEntry(*part, key, value, Below(place, key));
}

// "Label/Text.text" is a member of a component, "Label/Text" the component, which is added when it is not
// there, and "Viewport/Content.children" what else an object has.
void TemplateReader::ReadExposed(SceneObject& object, const std::string& target, const Json& json,
                                 const std::string& place) {
    // One exposed name can set several targets: "A/Text.text & B/Text.text" is cut at the first "
    // & ", and both halves get the same value. The rest may hold further targets, which the
    // recursion splits in turn.
    if (const auto next = target.find(" & "); next != std::string::npos) {
        ReadExposed(object, target.substr(0, next), json, place);
        return ReadExposed(object, target.substr(next + 3), json, place);
    }
    // "Label/Text.text" gives the path "Label/Text", the last name "Text" and as owner the object
    // at "Label". Without a slash the owner is the object itself; without a dot the path is the
    // whole target.
    const auto dot = target.rfind('.');
    const std::string path = target.substr(0, dot);
    const auto slash = path.rfind('/');
    const std::string last = path.substr(slash == std::string::npos ? 0 : slash + 1);
    const auto owner = slash == std::string::npos ? Ref(&object) : object.Find(path.substr(0, slash));
    const Type* type = ComponentType(last);
    if (owner && dot == std::string::npos) return ReadEntry(*owner, last, json, place);
    // A component goes before an object of the same name. In "Viewport/Content.children" the last
    // name is no component there, so the whole path is looked up as an object and "children" is
    // read as its entry.
    if (Component* component = owner && type ? FindComponent(*owner, *type) : nullptr) {
        _pending.push_back({component, place, target.substr(dot + 1), &json});
    } else if (const auto part = object.Find(path)) {
        ReadEntry(*part, target.substr(dot + 1), json, place);
    } else {
        Fail(place, fmt::format("the template exposes \"{}\", which is not there", target));
    }
}

void TemplateReader::ReadMembers() {
    // Each queue is emptied as it is taken, so a later call doesn't meet entries of this one,
    // whose objects and JSON may be gone by then.
    for (const auto& [object, place] : std::exchange(_positioned, {})) {
        if (object->Placement()) Fail(place, "the place of a UI element is a part of its \"rect\"");
    }
    for (const Pending& pending : std::exchange(_pending, {})) {
        // Resolve starts its search at this component, so it must be set before the reader comes
        // to a reference.
        _current = pending.Target;
        const Type& type = pending.Target->GetType();
        // Member addresses are counted from the Described part. A direct conversion from Component
        // to void* could give another address if the class has several bases.
        void* origin = static_cast<Described*>(pending.Target);
        JsonReader reader({.RefuseUnknown = true, .Authored = true, .TypeKey = "type", .References = this},
                          pending.Place);
        if (!pending.Member.empty()) {
            // An exposed value is read into its one member, so the others keep what the template
            // gave them.
            const Member* member = type.FindMemberOfContent(pending.Member);
            if (!member) reader.Fail(fmt::format("{} has no member {}", type.Name(), pending.Member));
            member->Value->Read(member->In(origin), *pending.Value, reader);
            type.Read(origin);
        } else {
            reader.PopulateShort(origin, type, *pending.Value);
        }
    }
    // Must come after all values are read: it fills only references that are still at their
    // default.
    BindByName();
}

void TemplateReader::BindByName() {
    for (const auto& [component, place] : std::exchange(_new, {})) {
        for (const Member& member : component->GetType().Members()) {
            const auto* reference = dynamic_cast<const ReferenceType*>(member.Value);
            void* value = member.In(static_cast<Described*>(component));
            if (!reference || !reference->IsDefault(value)) continue;
            // Neighbours on the same object win over objects further down: a member "label" takes
            // a fitting Label component beside it before it looks for a child called "Label".
            Object* found = FindBeside(*component, member.Name, *reference);
            if (!found) found = FindNamed(*component->Owner(), member.Name, *reference);
            if (found) {
                reference->Set(value, found);
            } else if (!member.IsOptional) {
                // A reference that stays empty is an error unless its member is optional.
                Fail(Below(place, member.ContentName),
                     fmt::format("{0} needs a {1} here: name one, or call an object like the member",
                                 component->GetType().Name(), reference->TargetName()));
            }
        }
    }
}

Object* TemplateReader::Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) {
    if (!json.IsString()) reader.Fail(fmt::format("expected the name of a {}", type.TargetName()));
    const std::string& name = json.AsString();
    // A slash marks the path of an asset, so an object in the tree can't be named by its path
    // here.
    if (name.find('/') != std::string::npos) return ResolveAsset(name, type, reader);

    // The component's own object and those above it, each with all below: the nearest match wins.
    for (Ref<SceneObject> object = _current->Owner(); object; object = object->Parent()) {
        // Each step up also searches the branch it came from once more. Nothing was found there,
        // so this can't change the result.
        if (Object* found = Search(*object, name, type)) return found;
    }
    // A file directly in the assets folder has no slash in its path, so it is tried too, but only
    // after the tree: an object of that name hides it.
    if (Assets::Exists(name, type.TargetName())) return ResolveAsset(name, type, reader);
    // An empty name asks for any fitting component, so the message then has no name to quote.
    const std::string wanted = name.empty() ? "" : "\"" + name + "\" ";
    reader.Fail(fmt::format("there is no {} {}here", type.TargetName(), wanted));
}

// A name may be that of an object or of a component's class. With "Panel", an object called Panel
// is taken if it fits itself, otherwise its first fitting component; on other objects only a
// component of the class Panel counts. An empty name stands for any fitting component, never for
// the object itself.
Object* TemplateReader::Search(SceneObject& from, const std::string& name, const ReferenceType& type) const {
    const bool isNamed = name.empty() || from.Name() == name;
    if (isNamed && !name.empty() && type.Accepts(&from)) return &from;
    for (const auto& component : from.Components()) {
        if ((isNamed || component->GetType().Name() == name) && type.Accepts(component.get()))
            return component.get();
    }
    if (name.empty()) return nullptr;  // only the object itself, then those above
    // Depth first, so a match deep below the first child is found before the second child itself.
    for (const auto& child : from.Children()) {
        if (Object* found = Search(*child, name, type)) return found;
    }
    return nullptr;
}

// All assets of a class, for a message: it reads every file.
static std::vector<std::string> PathsOfClass(std::string_view className) {
    const Type* wanted = Type::Find(className);
    std::vector<std::string> paths;
    for (const std::string& path : wanted ? Assets::List("") : std::vector<std::string>()) {
        try {
            const Json json = ReadContentFile(path + ".json");
            const Json* name = json.Find("type");
            const Type* type = name ? Type::Find(name->AsString()) : nullptr;
            // Templates and scenes without a "type" are passed over too, so only assets are
            // suggested.
            if (!type || !type->Is(*wanted)) continue;
            const Json* rows = json.Find("assets");
            // A file with "assets" is a table and is offered by its rows: a row "Gold" in
            // "items/Coins" becomes "items/Coins/Gold".
            if (!rows) paths.push_back(path);
            for (const auto& row : rows ? rows->AsObject() : Json::Members())
                paths.push_back(path + "/" + row.first);
        } catch (const Error&) {  // the other mistake has its own message
        }
    }
    return paths;
}

Object* TemplateReader::ResolveAsset(const std::string& path, const ReferenceType& type, JsonReader& reader) {
    try {
        const Ref<Object> loaded = Assets::LoadObject(path, type.TargetName());
        if (type.Accepts(loaded.Get())) return loaded.Get();
        // A template can stand for a component on its root, so a reference to a component class
        // may name a template. Objects below the root aren't searched.
        if (const auto root = loaded.As<SceneObject>()) {
            for (const auto& component : root->Components()) {
                if (type.Accepts(component.get())) return component.get();
            }
        }
    } catch (const ContentError&) {
        // The message already tells the file at fault. Other errors go through the reader, which
        // knows the place of the reference.
        throw;
    } catch (const Error& error) {
        reader.Fail(error.what());
    }
    // Reached when the path could be loaded but neither the result nor a component of its root
    // fits.
    reader.Fail(fmt::format("\"{}\" is no {}{}", path, type.TargetName(),
                            OneIs(path, PathsOfClass(type.TargetName()))));
}

}  // namespace ombrik
