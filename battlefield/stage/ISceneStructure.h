#pragma once

namespace ombrik {

// Marks what stays on the battlefield between fights.
class ISceneStructure {
public:
    virtual ~ISceneStructure() = default;
};

}  // namespace ombrik
