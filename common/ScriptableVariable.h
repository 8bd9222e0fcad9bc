/*
 * A template holds the value and gives read-only access to it, and a small class for each kind of
 * value turns it into an asset type that can be described.
 */
#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Material;
class Sprite;

// Assets that hold one value, which many pieces of content share.
template <class T>
class ScriptableVariable : public Asset {
public:
    const T& Value() const { return _value; }

protected:
    // Protected and not private, because each derived class names it in its own description.
    T _value{};
};

class ColorScriptableVariable : public ScriptableVariable<Color> {
    DESCRIBED_CLASS(ColorScriptableVariable, Asset)
};
class MaterialScriptableVariable : public ScriptableVariable<Ref<Material>> {
    DESCRIBED_CLASS(MaterialScriptableVariable, Asset)
};
class SpriteScriptableVariable : public ScriptableVariable<Ref<Sprite>> {
    DESCRIBED_CLASS(SpriteScriptableVariable, Asset)
};
class StringScriptableVariable : public ScriptableVariable<std::string> {
    DESCRIBED_CLASS(StringScriptableVariable, Asset)
};

}  // namespace ombrik
