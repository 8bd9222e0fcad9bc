#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/data/ValueType.h"

namespace ombrik {

class Sprite;

// Named values that change how something is drawn. Any name may be set and read back; these have an effect:
//
//     sprites  _GreyscaleBlend      0 coloured to 1 grey
//              _WhiteOverlayAmount  0 to 1 white
//              _FlashAmount         0 to 1 twice as bright: dark lines stay
//              _HitEffectColor      laid over the picture with its alpha; _HitEffectBlend (1) scales that
//              _OutlineColor        line around the shape; _OutlineAlpha (1) scales its alpha,
//                                   _OutlineWidth (0.02) is its part of the picture's width
//              _FadeAmount          0 there to 1 gone
//              _Alpha               1 there to 0 gone
//              _OffsetUvX/Y         moves the picture inside its area; what leaves comes in on the other side
//              _MainTex             another picture, and its offset
//              _ClipUvDown          how much is cut away from below, 0 to 1; _RemapY (from, to) says at which
//                                   heights 0 and 1 lie
//     texts    _FaceColor, _OutlineColor, _OutlineWidth (in parts of the letters' height),
//              with the keyword UNDERLAY_ON: _UnderlayColor, _UnderlayOffsetX/Y, _UnderlayDilate
//
// A renderer has a set of its own that goes before its material's.
class MaterialProperties {
public:
    using MemberType = class MaterialPropertiesType;

    float GetFloat(std::string_view name, float otherwise = 0) const;
    void SetFloat(std::string_view name, float value);
    Color GetColor(std::string_view name, Color otherwise = {}) const;
    void SetColor(std::string_view name, Color value);
    Vec2 GetVector(std::string_view name, Vec2 otherwise = {0, 0}) const;
    void SetVector(std::string_view name, Vec2 value);
    Ref<Sprite> GetTexture(std::string_view name = "_MainTex") const;  // null unless one was set
    void SetTexture(std::string_view name, Ref<Sprite> texture);
    Vec2 GetTextureOffset(std::string_view name = "_MainTex") const;
    void SetTextureOffset(std::string_view name, Vec2 offset);  // in parts of the texture's size

    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    bool IsEmpty() const { return _values.empty(); }
    void Clear() { _values.clear(); }
    // Takes over what the other one has set.
    void Apply(const MaterialProperties& other);

private:
    friend class MaterialPropertiesType;
    struct Value {
        std::string Name;
        Color Numbers{0, 0, 0, 0};  // a float is the first of them, a vector the first two
        Ref<Sprite> Texture;
        Vec2 Offset{0, 0};
    };
    const Value* Find(std::string_view name) const;
    Value& FindOrAdd(std::string_view name);

    std::vector<Value> _values;  // a handful: looked through faster than any map
};

// In content:
//     {"_GreyscaleBlend": 1, "_OutlineColor": "#402010", "_RemapY": [0, 0.8], "_MainTex": "board/Wood"}
class MaterialPropertiesType : public ValueType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override;
    Json Write(const void* value, JsonWriter& writer) const override;
    void Copy(void* to, const void* from, const ReferenceMap& map) const override;
    bool IsDefault(const void* value) const override;
};

// Properties that several renderers, images or texts share. Who wants to change them for one alone gives it a
// copy of its own: Assets::Clone.
//
//     {"type": "Material", "properties": {"_OutlineColor": "#402010", "_OutlineWidth": 0.1}}
class Material : public Asset {
    DESCRIBED_CLASS(Material, Asset)

public:
    MaterialProperties Properties;

    bool IsKeywordEnabled(const std::string& keyword) const;
    void EnableKeyword(const std::string& keyword);

    std::unique_ptr<Material> Copy() const;

private:
    std::vector<std::string> _keywords;
};

}  // namespace ombrik
