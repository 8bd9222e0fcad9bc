#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Image;
class RectTransform;
class TextLabel;
struct SkillDescription;

// Explains one skill of a gear.
class SkillView : public Component {
    DESCRIBED_CLASS(SkillView, Component)

public:
    void Initialize(const SkillDescription& description);
    Ref<RectTransform> Root() const;

private:
    Ref<Image> _icon;
    Ref<TextLabel> _name;
    Ref<TextLabel> _description;
};

// An icon that shows the explanation when it is tapped. The next tap, wherever, takes it away.
class SkillViewToggle : public Component {
    DESCRIBED_CLASS(SkillViewToggle, Component)

public:
    void Initialize(const SkillDescription& description);
    void OnCreated() override;

private:
    void Toggle();

    Ref<SkillView> _view;
    Ref<Button> _button;
    bool _active = false;
};

}  // namespace ombrik
