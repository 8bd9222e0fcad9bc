/*
 * Keeps named values in a list and turns them to and from JSON. Setters and `Apply` go through
 * `FindOrAdd`, so a name stands in the list once, and getters give a default when it is missing. A
 * value has room for numbers, a texture and an offset at the same time; its kind is not stored, so
 * whoever reads it has to know what was set.
 */
#include "platform/draw/Material.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(Material, (Properties, "properties"), (_keywords, "keywords"))

const MaterialProperties::Value* MaterialProperties::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(_values, [&](const Value& value) { return value.Name == name; });
    return found == _values.end() ? nullptr : &*found;
}

MaterialProperties::Value& MaterialProperties::FindOrAdd(std::string_view name) {
    if (const Value* found = Find(name)) return const_cast<Value&>(*found);
    // The reference holds until the next new name, which may move the whole list.
    return _values.emplace_back(Value{.Name = std::string(name)});
}

float MaterialProperties::GetFloat(std::string_view name, float otherwise) const {
    const Value* value = Find(name);
    // The default is for names that are missing: one with nothing but a texture gives 0, and the
    // vector (0.2, 0.8) gives 0.2.
    return value ? value->Numbers.R : otherwise;
}

Color MaterialProperties::GetColor(std::string_view name, Color otherwise) const {
    const Value* value = Find(name);
    return value ? value->Numbers : otherwise;
}

Vec2 MaterialProperties::GetVector(std::string_view name, Vec2 otherwise) const {
    const Value* value = Find(name);
    return value ? Vec2{value->Numbers.R, value->Numbers.G} : otherwise;
}

Ref<Sprite> MaterialProperties::GetTexture(std::string_view name) const {
    const Value* value = Find(name);
    return value ? value->Texture : nullptr;
}

Vec2 MaterialProperties::GetTextureOffset(std::string_view name) const {
    const Value* value = Find(name);
    return value ? value->Offset : Vec2{};
}

void MaterialProperties::SetFloat(std::string_view name, float value) {
    // Clears the other three numbers but leaves a texture and offset under that name alone.
    FindOrAdd(name).Numbers = {value, 0, 0, 0};
}
void MaterialProperties::SetColor(std::string_view name, Color value) { FindOrAdd(name).Numbers = value; }
void MaterialProperties::SetVector(std::string_view name, Vec2 value) {
    FindOrAdd(name).Numbers = {value.X, value.Y, 0, 0};
}
void MaterialProperties::SetTexture(std::string_view name, Ref<Sprite> texture) {
    FindOrAdd(name).Texture = texture;
}
void MaterialProperties::SetTextureOffset(std::string_view name, Vec2 offset) {
    FindOrAdd(name).Offset = offset;
}

void MaterialProperties::Apply(const MaterialProperties& other) {
    // Replaces whole values, texture and offset included; names that `other` lacks stay as they
    // are.
    for (const Value& value : other._values) FindOrAdd(value.Name) = value;
}

void MaterialPropertiesType::Read(void* value, const Json& json, JsonReader& reader) const {
    if (!json.IsObject()) reader.Fail("expected an object, found " + std::string(json.KindText()));
    auto& properties = *static_cast<MaterialProperties*>(value);
    for (const auto& [name, element] : json.AsObject()) {
        const JsonReader::Place place(reader, name);
        // The form of the JSON decides the kind: 1 is a float, [0, 0.8] a vector, "board/Wood" a
        // texture for its slash. What is left, such as "#402010", is read as a colour, so a
        // texture's path needs a slash.
        if (element.IsNumber()) {
            properties.SetFloat(name, float(element.AsDouble()));
        } else if (element.IsArray() && element.AsArray().size() == 2) {
            Vec2 vector;
            ValueTypeOf<Vec2>().Read(&vector, element, reader);
            properties.SetVector(name, vector);
        } else if (element.IsString() && element.AsString().find('/') != std::string::npos) {
            Ref<Sprite> texture;
            ValueTypeOf<Ref<Sprite>>().Read(&texture, element, reader);
            properties.SetTexture(name, texture);
        } else {
            Color color;
            ValueTypeOf<Color>().Read(&color, element, reader);
            properties.SetColor(name, color);
        }
    }
}

Json MaterialPropertiesType::Write(const void* value, JsonWriter& writer) const {
    Json::Members members;
    for (const auto& each : static_cast<const MaterialProperties*>(value)->_values) {
        members.emplace_back(each.Name, each.Texture ? ValueTypeOf<Ref<Sprite>>().Write(&each.Texture, writer)
                                                     : ValueTypeOf<Color>().Write(&each.Numbers, writer));
    }
    return members;
}

void MaterialPropertiesType::Copy(void* to, const void* from, const ReferenceMap&) const {
    *static_cast<MaterialProperties*>(to) = *static_cast<const MaterialProperties*>(from);
}

bool MaterialPropertiesType::IsDefault(const void* value) const {
    // A value set to 0 still counts as set: for `_Alpha` it differs from a missing one, which
    // means 1.
    return static_cast<const MaterialProperties*>(value)->IsEmpty();
}

bool Material::IsKeywordEnabled(const std::string& keyword) const {
    return std::ranges::find(_keywords, keyword) != _keywords.end();
}

void Material::EnableKeyword(const std::string& keyword) {
    if (!IsKeywordEnabled(keyword)) _keywords.push_back(keyword);
}

std::unique_ptr<Material> Material::Copy() const {
    auto copy = std::make_unique<Material>();
    // A new member has to be copied here too, or the copy starts with its default.
    copy->Properties = Properties;
    copy->_keywords = _keywords;
    return copy;
}

}  // namespace ombrik
