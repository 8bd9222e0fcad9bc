#pragma once

#include <string>
#include <vector>

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/Selectable.h"

namespace ombrik {

class Image;
class Sprite;
class TextLabel;

// Shows one of several options and opens a list to choose another. The list is a part of its template:
// `_list` holds
// `_item`, of which each option gets a copy whose first text and picture named "Icon" show it.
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
    bool IsOpen() const;

    void OnPointerClick(const PointerEvent& event) override;
    void OnFocusChanged(bool hasFocus) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Show() const;
    static void Fill(const SceneObject& item, const Option& option);

    std::vector<Option> _options;
    int _value = 0;
    Ref<SceneObject> _list;
    Ref<SceneObject> _item;
    std::vector<Ref<SceneObject>> _items;
};

}  // namespace ombrik
