#pragma once

namespace ombrik {

// Marks what stands on the battlefield between the fights too.
class ISceneStructure {
public:
    virtual ~ISceneStructure() = default;
};

}  // namespace ombrik
