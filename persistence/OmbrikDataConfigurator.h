#pragma once

namespace ombrik {

class DataManager;

// Which records there are.
class OmbrikDataConfigurator {
public:
    void InstallData(DataManager& data) const;
};

}  // namespace ombrik
