/*
 * Loads the theme once and finds its colours, text roles and lengths by name. OnLoaded() checks
 * that each colour entry leads to a colour and builds the outline materials that TextOf() hands
 * out with its roles.
 */
#include "platform/ui/Theme.h"

#include <fmt/format.h>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/Material.h"

namespace ombrik {

DESCRIBE(Theme::TextRole, (Family, "family"), (Bold, "bold"), (Size, "size"), (Outline, "outline"))
DESCRIBE(Theme, _colors, _roles, _rarities, _factions, _text, _spacing)

const Theme& Theme::Current() {
    static Ref<Theme> current;
    // Stays null when loading throws, so the next call tries again.
    if (!current) current = Assets::Load<Theme>("theme");
    return *current;
}

std::optional<Color> Theme::FindColor(std::string_view name) const {
    // Also ends a circle of names: up to seven names may come before the "#" value, and a longer
    // way yields nothing.
    constexpr int longestWay = 8;  // from name to name
    for (int step = 0; step < longestWay; ++step) {
        if (name.starts_with('#')) return Color::FromText(name);
        const std::string* next = nullptr;
        for (const auto* names : {&_colors, &_roles, &_rarities, &_factions}) {
            // The first table that has the name wins, in the order of the list above.
            if (const auto found = names->find(name); found != names->end() && !next) next = &found->second;
        }
        if (!next) break;
        name = *next;
    }
    return {};
}

const Theme::TextRole& Theme::TextOf(const std::string& role) const {
    if (const auto found = _text.find(role); found != _text.end()) return found->second;
    std::vector<std::string> names;
    for (const auto& [name, text] : _text) names.push_back(name);
    throw NotFoundError(fmt::format("the theme has no text role \"{}\"{}", role, DidYouMean(role, names)));
}

float Theme::Length(const std::string& name) const {
    if (const auto found = _spacing.find(name); found != _spacing.end()) return found->second;
    throw NotFoundError(fmt::format("The theme has no length \"{}\".", name));
}

void Theme::OnLoaded() {
    for (const auto* names : {&_colors, &_roles, &_rarities, &_factions}) {
        for (const auto& [name, color] : *names) {
            if (!FindColor(color))
                throw NotFoundError(fmt::format("{}: \"{}\" leads to no colour", name, color));
        }
    }
    for (auto& [name, role] : _text) {
        // A role without an outline keeps a null material.
        if (role.Outline <= 0) continue;
        role.Material = Assets::Create<ombrik::Material>();
        role.Material->Properties.SetColor("_OutlineColor",
                                           FindColor("textOutline").value_or(Color{0, 0, 0, 1}));
        // The width is relative to the letters: an outline of 2 at size 40 gives 0.05.
        role.Material->Properties.SetFloat("_OutlineWidth", role.Outline / role.Size);
    }
}

static const bool NamesColors = [] {
    // Runs during static initialisation; the theme is reached inside the lambda, so not before a
    // name is asked for.
    Color::SetNames([](std::string_view name) { return Theme::Current().FindColor(name); });
    return true;
}();

}  // namespace ombrik
