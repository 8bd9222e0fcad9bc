#pragma once

#include "common/FormatSO.h"
#include "common/components/FormattedText.h"
#include "items/definitions/StatModifier.h"

namespace ombrik {

class Image;
class RectTransform;

// One stat: its name, its icon, its value, and what changes it.
class StatView : public FormattedText {
    DESCRIBED_CLASS(StatView, FormattedText)

public:
    void Initialize(StatNames stat, bool isPerSecond = false);  // comes first
    void SetValue(double value);
    void SetModifier(const StatModifier& modifier);
    void SetValues(double value, double upgradeValue);
    Ref<RectTransform> Root() const;

private:
    std::string ToText(double shown) const;

    Ref<TextLabel> _nameTxt;
    Ref<Image> _icon;
    bool _useAcronym = false;
    bool _formatValue = true;  // 1500 as "1.5K"
    FormatSettings _settings;
};

}  // namespace ombrik
