/*
 * Two small shop components: one writes a picture and a quantity, the other shows or hides its
 * object by a currency's amount.
 */
#include "commerce/spare/ShopItems.h"

#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(ShopItemDisplay, _icon, _quantityText)
DESCRIBE(ShopPriceButtonWarningCurrencyCoupler, _currency)

void ShopItemDisplay::Init(const Ref<Sprite>& icon, int quantity) {
    _icon->SetSprite(icon);
    _quantityText->SetText(Format("x{0}", quantity));
}

void ShopPriceButtonWarningCurrencyCoupler::OnCreated() {
    _currency->onAmountChanged().Add(this, &ShopPriceButtonWarningCurrencyCoupler::Refresh);
}

// Ignores the change it is told and reads the amount itself, which is why the first frame can pass
// 0.
void ShopPriceButtonWarningCurrencyCoupler::Refresh(double) { Owner()->SetActive(_currency->Amount() > 0); }

}  // namespace ombrik
