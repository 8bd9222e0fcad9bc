#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Material;

// The looks that the whole UI shares, in assets/theme.json: colours by name, texts by role, distances.
// Content names its colours wherever it sets one ("color": "gold"), and rich texts do too (<color=gold>).
class Theme : public Asset {
    DESCRIBED_CLASS(Theme, Asset)

public:
    struct TextRole {
        DESCRIBED_RECORD(TextRole)
        std::string Family;
        bool Bold = false;
        float Size = 36;
        float Outline = 0;               // its width in units
        Ref<ombrik::Material> Material;  // made from the outline
    };

    static const Theme& Current();

    // Colours, what they are used for, rarities and factions: all of them are names.
    std::optional<Color> FindColor(std::string_view name) const;
    const TextRole& TextOf(const std::string& role) const;  // raises a NotFoundError
    float Length(const std::string& name) const;            // raises a NotFoundError

protected:
    void OnLoaded() override;

private:
    std::map<std::string, std::string, std::less<>> _colors;
    std::map<std::string, std::string, std::less<>> _roles;
    std::map<std::string, std::string, std::less<>> _rarities;
    std::map<std::string, std::string, std::less<>> _factions;
    std::map<std::string, TextRole> _text;
    std::map<std::string, float> _spacing;
};

}  // namespace ombrik
