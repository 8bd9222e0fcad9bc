/*
 * Fills the rows of the debug screen with text and connects their controls to handlers. A title
 * line and a shop product both show or hide a list of scene objects when their switch changes, and
 * both turn their arrow through TurnArrow. The title line hides its list at the end of Init, while
 * a product creates its rows itself in SetProduct and doesn't hide them. The other rows take texts
 * and, where they have a control, a callback.
 */
#include "liveops/debugger/DebuggerRows.h"

#include "liveops/debugger/DebugScreen.h"
#include "liveops/shop/GameShop.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"

namespace ombrik::Tesker {

DESCRIBE(Label, _labelText, _labelBtn, _arrow, _toggle, _offerIcon, _offersSprites)
DESCRIBE(DebuggerKeyValuePair, _keyText, _valueText)
DESCRIBE(DebuggerKeyInputPair, _keyText, _inputText)
DESCRIBE(DebuggerKeyButtonPair, _keyText, _buttonTitle, _button)
DESCRIBE(DebuggerLabelAndDivider, _keyText)
DESCRIBE(ShopProductLabel, _labelTXT)
DESCRIBE(ShopProductDebug, _shopProductLabelPrefab, _keyValuePair, _toggle, _subHeaderArrowTR)

void TurnArrow(const Ref<SceneObject>& arrow, bool isOpen) {
    arrow->SetLocalRotation(Quaternion::FromEuler({0, 0, isOpen ? 180.0f : 0.0f}));
}

void Label::Init(const std::string& name, std::string data) {
    _labelText->SetText(name);
    // The handler runs after Init has returned, so it holds its own copies of the name and the
    // data.
    _labelBtn->Clicked.Add(this, [name, data = std::move(data)] {
        Device::SetClipboard(data);
        DebugScreen::Instance()->ShowTabMessage(name + " data copied to clipboard");
    });
    _toggle->ValueChanged.Add(this, &Label::Toggle);
    // Hides what is in ItemsInContent by now. A row added later keeps its own state until the next
    // Toggle.
    Toggle(false);
}

void Label::Toggle(bool isOpen) {
    TurnArrow(_arrow, isOpen);
    for (const auto& item : ItemsInContent) item->SetActive(isOpen);
    // Toggle is also called from code, as by the switch of a SubHeader, so this switch is brought
    // into line here. Notifying would call Toggle again through ValueChanged.
    _toggle->SetIsOnWithoutNotify(isOpen);
}

void Label::SetupOfferUI(OfferType type) {
    _offerIcon->Owner()->SetActive(true);
    // at() throws if the list has no sprite for the type: SPIN is 3, so it needs four sprites.
    _offerIcon->SetSprite(_offersSprites.at(static_cast<std::size_t>(type)));
}

void DebuggerKeyValuePair::Init(const std::string& key, const std::string& value) {
    _keyText->SetText(key);
    _valueText->SetText(value);
}

void DebuggerKeyInputPair::Init(const std::string& key, const std::string& value,
                                std::function<void(std::string)> onEdit) {
    _keyText->SetText(key);
    // The starting value is set without notifying, so onEdit hears only of edits that end after
    // this.
    _inputText->SetTextWithoutNotify(value);
    _inputText->EndEdit.Add(this, std::move(onEdit));
}

void DebuggerKeyButtonPair::Init(const std::string& key, const std::string& buttonTitle,
                                 std::function<void()> onClick) {
    _keyText->SetText(key);
    _buttonTitle->SetText(buttonTitle);
    _button->Clicked.Add(this, std::move(onClick));
}

void DebuggerLabelAndDivider::Init(const std::string& key) { _keyText->SetText(key); }

void ShopProductLabel::SetLabel(const std::string& key, const std::string& value) {
    _labelTXT->SetText("<b>" + key + ":</b> " + value);
}

void ShopProductDebug::SetProduct(const Shop::Product& product) {
    // Indexed by the number of product.Size, so the names must keep the order of its values: 2
    // gives LARGE.
    static constexpr const char* sizes[] = {"SMALL", "MEDIUM", "LARGE", "EXTRA_LARGE"};
    _toggle->ValueChanged.Add(this, &ShopProductDebug::OnValueChanged);
    CreateLabel("ID", product.Id);
    CreateLabel("Name", product.Name);
    CreateLabel("Price Type", product.Price.Type);
    CreateLabel("Apple Product ID", product.Price.AppleProductId);
    CreateLabel("Android Product ID", product.Price.AndroidProductId);
    CreateLabel("Position", std::to_string(product.ProductIndex));
    CreateLabel("Size", sizes[static_cast<int>(product.Size)]);
    CreateLabel("Reward Name", product.Reward.Name);
    for (const auto& item : product.Reward.Items) CreateValuePair(item.Name, std::to_string(item.Quantity));
}

void ShopProductDebug::OnValueChanged(bool isOpen) {
    TurnArrow(_subHeaderArrowTR, isOpen);
    for (const auto& row : _gameObjects) row->SetActive(isOpen);
}

void ShopProductDebug::CreateLabel(const std::string& key, const std::string& value) {
    const auto row = Instantiate(_shopProductLabelPrefab, Owner());
    row->SetLabel(key, value);
    // Both kinds of row go into one list as scene objects, so OnValueChanged can switch them
    // without knowing their type.
    _gameObjects.push_back(row->Owner());
}

void ShopProductDebug::CreateValuePair(const std::string& key, const std::string& value) {
    const auto row = Instantiate(_keyValuePair, Owner());
    row->Init(key, value);
    _gameObjects.push_back(row->Owner());
}

}  // namespace ombrik::Tesker
