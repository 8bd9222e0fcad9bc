/*
 * Keeps a map from ids to scene objects, where an empty id or a null target is ignored and lookups
 * of unknown ids give null.
 */
#include "tutorial/pointing/TutorialTargetRegistry.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialTargetRegistry)

void TutorialTargetRegistry::Register(const std::string& id, const Ref<SceneObject>& target) {
    if (id.empty() || !target) return;
    // Asked before the assignment, which would create the entry. The event comes last, so its
    // listeners already find the new target; replacing one raises nothing.
    const bool isNew = !_targets.contains(id);
    _targets[id] = target;
    if (isNew) OnNewTargetRegistered.Raise(id);
}

void TutorialTargetRegistry::Unregister(const std::string& id) { _targets.erase(id); }

Ref<SceneObject> TutorialTargetRegistry::GetTarget(const std::string& id) const {
    const auto found = _targets.find(id);
    return found == _targets.end() ? nullptr : found->second;
}

std::vector<Ref<SceneObject>> TutorialTargetRegistry::GetTargets(std::span<const std::string> ids) const {
    std::vector<Ref<SceneObject>> found;
    for (const std::string& id : ids) {
        if (const auto target = GetTarget(id)) found.push_back(target);
    }
    return found;
}

}  // namespace ombrik
