/*
 * Declares the rows from which the debug screen is built, each a component that is filled by a
 * call to Init, SetLabel or SetProduct after it is created. Rows hold references to the texts and
 * controls they fill, and those that react to input attach their handlers in that same call. Label
 * and ShopProductDebug also keep lists of scene objects, which their switches show and hide.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {
class Button;
class Image;
class Sprite;
class Text;
class TextInput;
class Toggle;
}  // namespace ombrik

namespace ombrik::Tesker {

namespace Shop {
class Product;
}

// The title line of an entry, which opens and closes its rows.
class Label : public Component {
    DESCRIBED_CLASS(Label, Component)

public:
    // The numeric values are positions in _offersSprites, so a new type needs a sprite at the same
    // place: OFFER takes the first, SPIN the fourth.
    enum class OfferType { OFFER, TWOPO, NPO, SPIN };

    // A tap on the name copies the data. It begins closed.
    void Init(const std::string& name, std::string data);
    void Toggle(bool isOpen);
    void SetupOfferUI(OfferType type);

    // Toggle sets all of these active or inactive together. Rows that should start hidden through
    // Init must be in the list before it is called.
    std::vector<Ref<SceneObject>> ItemsInContent;

private:
    Ref<Text> _labelText;
    Ref<Button> _labelBtn;
    Ref<SceneObject> _arrow;
    // The namespace is spelled out because inside Label the plain name Toggle means the method.
    Ref<ombrik::Toggle> _toggle;
    Ref<Image> _offerIcon;
    std::vector<Ref<Sprite>> _offersSprites;  // by type
};

class DebuggerKeyValuePair : public Component {
    DESCRIBED_CLASS(DebuggerKeyValuePair, Component)

public:
    void Init(const std::string& key, const std::string& value);

private:
    Ref<Text> _keyText, _valueText;
};

class DebuggerKeyInputPair : public Component {
    DESCRIBED_CLASS(DebuggerKeyInputPair, Component)

public:
    void Init(const std::string& key, const std::string& value, std::function<void(std::string)> onEdit);

private:
    Ref<Text> _keyText;
    Ref<TextInput> _inputText;
};

class DebuggerKeyButtonPair : public Component {
    DESCRIBED_CLASS(DebuggerKeyButtonPair, Component)

public:
    void Init(const std::string& key, const std::string& buttonTitle, std::function<void()> onClick);

private:
    Ref<Text> _keyText, _buttonTitle;
    Ref<Button> _button;
};

class DebuggerLabelAndDivider : public Component {
    DESCRIBED_CLASS(DebuggerLabelAndDivider, Component)

public:
    void Init(const std::string& key);

private:
    Ref<Text> _keyText;
};

class ShopProductLabel : public Component {
    DESCRIBED_CLASS(ShopProductLabel, Component)

public:
    void SetLabel(const std::string& key, const std::string& value);

private:
    Ref<Text> _labelTXT;
};

// One product of a section of the shop.
class ShopProductDebug : public Component {
    DESCRIBED_CLASS(ShopProductDebug, Component)

public:
    void SetProduct(const Shop::Product& product);
    // Unlike Label::Toggle this leaves the switch alone, so a call from code turns the arrow and
    // the rows but not the switch.
    void OnValueChanged(bool isOpen);

private:
    void CreateLabel(const std::string& key, const std::string& value);
    void CreateValuePair(const std::string& key, const std::string& value);

    Ref<ShopProductLabel> _shopProductLabelPrefab;
    Ref<DebuggerKeyValuePair> _keyValuePair;
    Ref<ombrik::Toggle> _toggle;
    Ref<SceneObject> _subHeaderArrowTR;
    std::vector<Ref<SceneObject>> _gameObjects;
};

// Arrows point down; up while the section is open.
void TurnArrow(const Ref<SceneObject>& arrow, bool isOpen);

}  // namespace ombrik::Tesker
