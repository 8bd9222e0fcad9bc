/*
 * Wires services to each other and orders them for start-up. Resolve wraps each service in a node,
 * fills the injection points of every node while recording which nodes it has to wait for, and
 * then repeatedly takes out the first node that waits for nothing. The nodes live in one vector
 * and refer to each other by address, so that vector must not grow or be reordered after
 * CreateNodes. Wiring mistakes end in a ServiceDependencyException.
 */
#include "framework/ServiceDependencyResolver.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "framework/Inject.h"
#include "platform/data/Type.h"

namespace ombrik {

namespace {

// One service during a Resolve call. Target is the same object as Service, seen as an Object so
// that its type and members can be reached. Dependencies are the nodes that must come earlier in
// the result.
struct ServiceNode {
    Ref<IService> Service;
    Object* Target;
    const Type* ServiceType;
    std::vector<ServiceNode*> Dependencies;  // may hold a node more than once
};

struct InjectField {
    const Member* Field;
    const InjectionPoint* Point;
};

// Checks the list before anything is injected, so a null entry or a duplicate class is reported
// while all members are still untouched. Two services of different classes may share a base class
// or an interface here; that matters only if a field asks for it.
std::vector<ServiceNode> CreateNodes(const std::vector<Ref<IService>>& services) {
    std::vector<ServiceNode> nodes;
    nodes.reserve(services.size());  // nodes point to each other
    std::set<const Type*> known;
    for (std::size_t i = 0; i < services.size(); ++i) {
        if (!services[i]) {
            throw ServiceDependencyException(fmt::format(
                "Service at registration index {} is null. A scene object was probably not found.", i));
        }
        Object* target = dynamic_cast<Object*>(services[i].Get());
        const Type* type = &target->GetType();
        if (!known.insert(type).second) {
            throw ServiceDependencyException(fmt::format("Service registered twice: {}.", type->Name()));
        }
        nodes.push_back({services[i], target, type, {}});
    }
    return nodes;
}

// The fields of the class itself, then those of its bases.
std::vector<InjectField> GetInjectFields(const Type& service) {
    std::vector<InjectField> fields;
    for (const Type* type = &service; type; type = type->Base()) {
        // Members() begins with the inherited ones, so each class contributes only what lies
        // behind its base's count. With 2 members in the base and 5 in the class, the first round
        // looks at indices 2 to 4 and the next, for the base, at 0 and 1; no field is taken twice.
        const std::size_t inherited = type->Base() ? type->Base()->Members().size() : 0;
        for (std::size_t i = inherited; i < type->Members().size(); ++i) {
            const auto* point = dynamic_cast<const InjectionPoint*>(type->Members()[i].Value);
            if (point) fields.push_back({&type->Members()[i], point});
        }
    }
    return fields;
}

// External services are matched with IsExactly alone, never with the looser Accepts. A null entry
// casts to null and is passed over.
Object* FindExternal(const InjectField& field, const std::vector<Ref<IService>>& externalServices) {
    for (const Ref<IService>& external : externalServices) {
        auto* target = dynamic_cast<Object*>(external.Get());
        if (target && field.Point->IsExactly(*target)) return target;
    }
    return nullptr;
}

// Searches twice. An exact match wins at once, even if other services would be acceptable too;
// only without one does the looser Accepts decide, and then the match has to be unique.
ServiceNode& FindDependency(const InjectField& field, const ServiceNode& owner,
                            std::vector<ServiceNode>& nodes) {
    const std::string place = fmt::format("{}.{}: ", owner.ServiceType->Name(), field.Field->Field);
    for (ServiceNode& node : nodes) {
        if (!field.Point->IsExactly(*node.Target)) continue;
        if (&node == &owner) throw ServiceDependencyException(place + "a service cannot inject itself.");
        return node;
    }
    ServiceNode* match = nullptr;
    for (ServiceNode& node : nodes) {
        // The owner is skipped rather than refused here: a service that has a field of an
        // interface it implements itself gets the other implementer.
        if (&node == &owner || !field.Point->Accepts(*node.Target)) continue;
        if (match) {
            throw ServiceDependencyException(fmt::format(
                "{}more than one registered service matches type {} ({} and {}). Use a concrete field type.",
                place, field.Point->DeclaredName(), match->ServiceType->Name(), node.ServiceType->Name()));
        }
        // The search goes on after a match, since only a full pass shows that there is no second
        // one.
        match = &node;
    }
    if (!match) {
        throw ServiceDependencyException(fmt::format(
            "{}no registered service of type {}. Register it in OmbrikContext or remove the [Inject] field.",
            place, field.Point->DeclaredName()));
    }
    return *match;
}

void InjectDependencies(std::vector<ServiceNode>& nodes, const std::vector<Ref<IService>>& externalServices) {
    for (ServiceNode& node : nodes) {
        for (const InjectField& field : GetInjectFields(*node.ServiceType)) {
            void* member = field.Field->In(static_cast<Described*>(node.Target));
            // External services come first and leave no dependency behind, because they are not
            // part of the order that is being built.
            if (Object* external = FindExternal(field, externalServices)) {
                field.Point->Fill(member, *external);
                continue;
            }
            ServiceNode& dependency = FindDependency(field, node, nodes);
            field.Point->Fill(member, *dependency.Target);
            // A lazy field is filled like the others but does not make its owner wait. Two
            // services can therefore refer to each other as long as one of the two fields is lazy.
            if (!field.Point->IsLazy()) node.Dependencies.push_back(&dependency);
        }
    }
}

// Every remaining node waits for another remaining one: following them leads into the circle.
std::string DescribeCycle(const std::vector<ServiceNode*>& remaining) {
    std::vector<ServiceNode*> path;
    ServiceNode* node = remaining.front();
    // Stops at the first node that is met again. The path may have a lead-in that is not part of
    // the circle: if A needs B, B needs C and C needs B, the path is A, B, C and the walk ends at
    // B, so the text starts there and reads "B -> C -> B".
    while (std::ranges::count(path, node) == 0) {
        path.push_back(node);
        node = *std::ranges::find_if(node->Dependencies, [&](ServiceNode* dependency) {
            return std::ranges::count(remaining, dependency) > 0;
        });
    }
    std::string description;
    for (auto at = std::ranges::find(path, node); at != path.end(); ++at) {
        description += (*at)->ServiceType->Name() + " -> ";
    }
    return description + node->ServiceType->Name();
}

// Each round takes the first node with no dependency among the remaining ones and starts again
// from the front. If A needs C and the services are registered as A, B, C, the result is B, C, A:
// A is blocked twice, and B goes before C because it was registered earlier. A repeated dependency
// does no harm, since only its presence in the remaining list counts.
std::vector<Ref<IService>> SortTopologically(std::vector<ServiceNode>& nodes) {
    std::vector<ServiceNode*> remaining;
    for (ServiceNode& node : nodes) remaining.push_back(&node);
    std::vector<Ref<IService>> result;
    while (!remaining.empty()) {
        const auto unblocked = std::ranges::find_if(remaining, [&](const ServiceNode* node) {
            return std::ranges::none_of(node->Dependencies, [&](const ServiceNode* dependency) {
                return std::ranges::count(remaining, dependency) > 0;
            });
        });
        // Nodes are left but all of them are blocked, which is what DescribeCycle relies on to
        // find a next step from every node.
        if (unblocked == remaining.end()) {
            throw ServiceDependencyException(
                fmt::format("Service dependency cycle: {}.", DescribeCycle(remaining)));
        }
        result.push_back((*unblocked)->Service);
        remaining.erase(unblocked);
    }
    return result;
}

}  // namespace

std::vector<Ref<IService>> ServiceDependencyResolver::Resolve(
    const std::vector<Ref<IService>>& services, const std::vector<Ref<IService>>& externalServices) {
    std::vector<ServiceNode> nodes = CreateNodes(services);
    InjectDependencies(nodes, externalServices);
    return SortTopologically(nodes);
}

}  // namespace ombrik
