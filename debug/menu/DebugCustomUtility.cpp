/*
 * Creates the debug modules on demand and keeps them sorted until Clear disposes of them; the next
 * request then makes new ones.
 */
#include "debug/menu/DebugCustomUtility.h"

#include <algorithm>
#include <tuple>

#include "platform/data/Type.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

std::vector<std::unique_ptr<ACheatModule>> modules;
const ResetHook reset(&DebugCustomUtility::Clear);

}  // namespace

const std::vector<std::unique_ptr<ACheatModule>>& DebugCustomUtility::GetAllCustomDebugger() {
    if (!modules.empty()) return modules;
    for (const Type* type : Type::DerivedFrom(ACheatModule::StaticType()))
        modules.emplace_back(&dynamic_cast<ACheatModule&>(*type->Create().release()));
    // Tuples compare the priority first: (0, "Waves") comes before (1, "Board").
    std::ranges::sort(modules, {},
                      [](const auto& module) { return std::tuple(module->Priority(), module->Title()); });
    return modules;
}

void DebugCustomUtility::Clear() {
    // Every module is disposed of before the first one is destroyed.
    for (const auto& module : modules) module->Dispose();
    modules.clear();
}

}  // namespace ombrik
