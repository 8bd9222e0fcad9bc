#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "common/utility/Singleton.h"
#include "platform/core/Event.h"

namespace ombrik {

// The elements of the screen at which lessons can point, by the ids of their TutorialTargets. If several have
// the same id, the last one that was registered is used.
class TutorialTargetRegistry : public Singleton<TutorialTargetRegistry> {
    DESCRIBED_CLASS(TutorialTargetRegistry, Singleton<TutorialTargetRegistry>)

public:
    void Register(const std::string& id, const Ref<SceneObject>& target);
    void Unregister(const std::string& id);
    void UnregisterTarget(const std::string& id) { Unregister(id); }
    Event<const std::string&> OnNewTargetRegistered;  // only for ids that weren't there before

    bool HasTarget(const std::string& id) const { return bool(GetTarget(id)); }
    Ref<SceneObject> GetTarget(const std::string& id) const;  // null when there is none
    template <class T>
    Ref<T> GetTarget(const std::string& id) const {
        const auto target = GetTarget(id);
        return target ? target->GetComponent<T>() : nullptr;
    }
    // In the order of the ids. Missing ones are left out.
    std::vector<Ref<SceneObject>> GetTargets(std::span<const std::string> ids) const;
    template <class T>
    std::vector<Ref<T>> GetTargets(std::span<const std::string> ids) const {
        std::vector<Ref<T>> found;
        for (const std::string& id : ids) {
            if (const auto component = GetTarget<T>(id)) found.push_back(component);
        }
        return found;
    }

private:
    std::map<std::string, Ref<SceneObject>> _targets;
};

}  // namespace ombrik
