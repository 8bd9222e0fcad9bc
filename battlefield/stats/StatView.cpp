/*
 * Turns the raw numbers of one stat into the text on screen. Initialize looks up the format
 * settings by the name of the stat and keeps them, and the setters read that copy on each call to
 * decide on percentages and rounding. Both the value and its modifier pass through ToText, so they
 * are rounded and shortened alike.
 */
#include "battlefield/stats/StatView.h"

#include <cmath>

#include "items/NumberExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/TextLabel.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(StatView, (_nameTxt, Optional), (_icon, Optional), _useAcronym, _formatValue)

void StatView::Initialize(StatNames stat, bool isPerSecond) {
    _settings = (*FormatSO::Get())[NameOf(stat)];
    if (_nameTxt) _nameTxt->SetText(_settings.GetName(_useAcronym));
    if (_icon) _icon->SetSprite(_settings.Icon);
    SetTemplates(_settings.ValueFormat, false, _settings.ValueFormat);
    if (isPerSecond) SetBaseTemplate("l_perSecond", true);
}

std::string StatView::ToText(double shown) const {
    // Rounding comes before the choice of decimals: 0.6 becomes 1 and is then formatted with one
    // decimal, not two.
    if (_settings.RoundValue) shown = Round(shown);
    // More decimals for small values, such as the production of a gear.
    return _formatValue ? NumberExtension::Format(shown, std::abs(shown) < 1 ? 2 : 1) : NumberToText(shown);
}

void StatView::SetValue(double value) { SetMainValue(ToText(_settings.IsPercentage ? value * 100 : value)); }

void StatView::SetModifier(const StatModifier& modifier) {
    const bool isPercent = modifier.Type != StatModType::Flat;
    // Fractions become percents if either side is a percentage: a non-flat 0.25 shows as 25, and
    // so does a flat 0.25 on a percentage stat.
    const double shown = _settings.IsPercentage || isPercent ? modifier.Value * 100 : modifier.Value;
    if (isPercent && !_settings.IsPercentage) SetModifierTemplate("{0}%");
    if (shown != 0) {
        const auto formats = FormatSO::Get();
        TextFormatter().SetColor(shown > 0 ? formats->UpgradeColor : formats->DowngradeColor);
    }
    SetModifierValue(ToText(shown), shown != 0, OperatorSign::Plus);
}

void StatView::SetValues(double value, double upgradeValue) {
    SetValue(value);
    SetModifier(StatModifier(upgradeValue));
}

Ref<RectTransform> StatView::Root() const { return Owner()->GetComponent<RectTransform>(); }

}  // namespace ombrik
