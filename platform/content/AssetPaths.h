#pragma once

#include "platform/data/Json.h"

namespace ombrik {

class Object;
class ReferenceResolver;

// How records refer to assets: by their paths.
//     JsonWriter({.WriteReference = AssetPaths::Of})
//     JsonReader({.References = &AssetPaths::Resolver()})
class AssetPaths {
public:
    static Json Of(const Object& asset);  // null for what has no file
    static ReferenceResolver& Resolver();
};

}  // namespace ombrik
