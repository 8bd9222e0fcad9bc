/*
 * Finds what a path below a root names, and ties it to functions that read and write it.
 * Components that know the property come first, all of them together; only if none does is it
 * looked for among the object's own. The first Write remembers the values from before and Restore
 * puts them back. Each target keeps a Ref to its owner, which is checked before its functions are
 * called.
 */
#include "platform/motion/AnimatedBinding.h"

#include <algorithm>
#include <optional>

#include "platform/scene/SceneObject.h"

namespace ombrik {
namespace {

// Plain function pointers, so the lambdas that fill it can't capture anything and get the object
// each time.
struct Place {
    Vec3 (*Get)(const SceneObject& object);
    void (*Set)(SceneObject& object, Vec3 value);
};

std::optional<Place> FindPlace(std::string_view name) {
    if (name == "position")
        return Place{[](const SceneObject& object) { return object.LocalPosition(); },
                     [](SceneObject& object, Vec3 value) { object.SetLocalPosition(value); }};
    if (name == "scale")
        return Place{[](const SceneObject& object) { return object.LocalScale(); },
                     [](SceneObject& object, Vec3 value) { object.SetLocalScale(value); }};
    if (name == "rotation")
        return Place{
            [](const SceneObject& object) { return object.LocalRotation().ToEuler(); },
            [](SceneObject& object, Vec3 value) { object.SetLocalRotation(Quaternion::FromEuler(value)); }};
    return std::nullopt;
}

// The properties of every scene object: those of three numbers, whole or by one axis, and "active".
std::optional<AnimatedProperty> FindOwn(const Ref<SceneObject>& object, std::string_view property) {
    if (property == "active") {
        // Active reads as 1 and inactive as 0; of the values between, those above 0.5 count as
        // active.
        return AnimatedProperty{[object] { return TweenValue(object->IsActive()); },
                                [object](const TweenValue& value) { object->SetActive(value.X > 0.5f); }};
    }
    // "position.x" is split into "position" and "x". Without a dot the whole name is looked up.
    const auto dot = property.find('.');
    const std::optional<Place> place = FindPlace(property.substr(0, dot));
    if (!place) return std::nullopt;
    const std::string_view axis = dot == property.npos ? "" : property.substr(dot + 1);
    // Whatever is neither x nor y gets Z for now; an unknown axis is turned down below, before
    // this is used.
    const auto component = axis == "x" ? &Vec3::X : axis == "y" ? &Vec3::Y : &Vec3::Z;
    if (axis.empty()) {
        const bool turnsInPlane = property == "rotation";
        return AnimatedProperty{[object, place] { return TweenValue(place->Get(*object)); },
                                [object, place, turnsInPlane](const TweenValue& value) {
                                    Vec3 all = value.As<Vec3>();
                                    // One number stands for all components, which suits a scale: 2
                                    // gives (2, 2, 2). For a rotation, 90 would turn all three
                                    // axes, so it only replaces Z and the other two stay.
                                    if (turnsInPlane && value.Components == 1) {
                                        all = place->Get(*object);
                                        all.Z = value.X;
                                    }
                                    place->Set(*object, all);
                                }};
    }
    if (axis != "x" && axis != "y" && axis != "z") return std::nullopt;
    return AnimatedProperty{[object, place, component] { return TweenValue(place->Get(*object).*component); },
                            [object, place, component](const TweenValue& value) {
                                // Read anew at each write, so that the other two axes keep what
                                // has changed them in the meantime.
                                Vec3 all = place->Get(*object);
                                all.*component = value.X;
                                place->Set(*object, all);
                            }};
}

}  // namespace

// "Panel/Icon/alpha" gives the object for "Panel/Icon" and the rest "alpha"; without a slash it is
// the root itself. The rest is a view into the path and must not outlive it.
std::pair<Ref<SceneObject>, std::string_view> LocateAnimated(const Ref<SceneObject>& root,
                                                             std::string_view path) {
    const auto slash = path.rfind('/');
    if (slash == path.npos) return {root, path};
    const std::string_view name = path.substr(0, slash);
    const Ref<SceneObject> object = root->Find(name);
    return {object ? object : root->FindBelow(name), path.substr(slash + 1)};
}

AnimatedBinding::AnimatedBinding(SceneObject& root, std::string_view path)
    : _targets(FindTargets(root, path)) {}

std::vector<AnimatedBinding::Target> AnimatedBinding::FindTargets(SceneObject& root, std::string_view path) {
    std::vector<Target> targets;
    const auto [object, property] = LocateAnimated(&root, path);
    if (!object) return targets;
    for (const auto& component : object->Components()) {
        auto* animated = dynamic_cast<IAnimated*>(component.get());
        auto own = animated ? animated->FindAnimated(property) : std::nullopt;
        if (own) targets.push_back({component.get(), std::move(*own), {}});
    }
    auto own = targets.empty() ? FindOwn(object, property) : std::nullopt;
    if (own) targets.push_back({object, std::move(*own), {}});
    return targets;
}

void AnimatedBinding::FindAgain(SceneObject& root, std::string_view path) {
    auto targets = FindTargets(root, path);
    // The owners may be new ones, so old values pass over by their place in the list. The mark for
    // a change stays too, or the next Write could take an animated value for the one from before.
    for (std::size_t i = 0; i < std::min(targets.size(), _targets.size()); ++i)
        targets[i].Before = _targets[i].Before;
    _targets = std::move(targets);
}

bool AnimatedBinding::IsThere() const {
    // An empty list has to be asked for separately, as all_of is true for it. One destroyed owner
    // is enough for false.
    return !IsEmpty() &&
           std::ranges::all_of(_targets, [](const Target& target) { return bool(target.Owner); });
}

void AnimatedBinding::Write(const TweenValue& value) {
    for (Target& target : _targets) {
        if (!target.Owner) continue;
        // Only at the first write: later on this would read what the animation itself has written.
        if (!_isChanged) target.Before = target.Property.Read();
        target.Property.Write(value);
    }
    // Set after the loop, or only the first target would have its value kept.
    _isChanged = true;
}

void AnimatedBinding::Restore() {
    // Takes the mark away first, so a second call does nothing and the next Write remembers fresh
    // values.
    if (!std::exchange(_isChanged, false)) return;
    for (const Target& target : _targets) {
        if (target.Owner) target.Property.Write(target.Before);
    }
}

}  // namespace ombrik
