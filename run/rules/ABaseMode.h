#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "run/rules/IMode.h"

namespace ombrik {

// Owns the modules of a mode, from PreInit to Dispose.
class ABaseMode : public IMode {
public:
    ~ABaseMode() override { Dispose(); }

    void PreInit() override;
    void Dispose() override;

protected:
    virtual void CreateModule() = 0;  // registers all modules
    static void ReportWonRun();       // to analytics
    // Asks for stronger gears if the deck has less than that power, else for a better board.
    static std::string HintAfterDefeat(double requiredPower, const Ref<LocalizationParameter>& parameter);

    // The first module that is registered for an interface is the one that is found.
    template <class Interface>
    void RegisterModule(std::unique_ptr<Interface> module) {
        _modules.try_emplace(typeid(Interface), module.get());
        _allModules.push_back(std::move(module));
    }

private:
    IModeModule* FindModule(const std::type_info& interface) const override;

    std::unordered_map<std::type_index, IModeModule*> _modules;
    std::vector<std::unique_ptr<IModeModule>> _allModules;  // in the order of their registration
};

}  // namespace ombrik
