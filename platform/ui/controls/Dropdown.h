#pragma once

#include <string>
#include <vector>

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

class ScrollRect;
class Sprite;

// Shows one of several options and opens a list to choose another, below it or above it, wherever there is
// more room. Its template brings the list, a scroll view with one item in its content: a button of which each
// option gets a copy. An option is shown by the first text of the item, or of the caption, and by the picture
// named "Icon", if there is one.
class Dropdown : public Selectable, public IPointerClickHandler {
    DESCRIBED_CLASS(Dropdown, Selectable)

public:
    struct Option {
        DESCRIBED_RECORD(Option)
        std::string Text;
        Ref<ombrik::Sprite> Sprite;
    };
    const std::vector<Option>& Options() const { return _options; }
    void SetOptions(std::vector<Option> options);  // the value stays, if there still is one

    int Value() const { return _value; }  // the index of the option
    void SetValue(int value);
    void SetValueWithoutNotify(int value);
    AuthoredEvent<int> ValueChanged;

    void Open();
    void Close();
    bool IsOpen() const { return bool(_openList); }

    void OnPointerClick(const PointerEvent& event) override;
    void OnFocusChanged(bool hasFocus) override;
    bool Owns(const SceneObject& element) const override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Show() const;
    void PlaceList() const;
    static void Fill(const SceneObject& item, const Option& option);

    std::vector<Option> _options;
    int _value = 0;
    Ref<SceneObject> _caption;
    Ref<ScrollRect> _list;
    Ref<SceneObject> _item;
    Ref<ScrollRect> _openList;  // a copy
};

}  // namespace ombrik
