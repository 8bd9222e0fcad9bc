/*
 * Scrolls the shop's product list to a named section and keeps one instance of the shop screen
 * reachable through Instance(). A request by item or by name ends in the string overload of
 * MoveToSection, which starts the routine MoveWhenLaidOut. That routine waits a frame, looks up
 * the first product of the section and passes it to MoveToPosition, which animates the scroll
 * rect. The sections themselves are described data, so the names used in code must match the names
 * set there.
 */
#include "commerce/IAPCanvasController.h"

#include <algorithm>

#include "commerce/ShopVariants.h"
#include "common/names/ItemNames.h"
#include "items/EconomyReports.h"
#include "items/currencies/CurrencySO.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ShopSection, SectionName, ProductsContainer)
DESCRIBE(IAPCanvasController, _scrollRect, _motionTime, _shopSections,
         (_abTestSkillTree_ShopController, Optional))

namespace {

Ref<IAPCanvasController> instance;

}  // namespace

Ref<IAPCanvasController> IAPCanvasController::Instance() { return instance; }

void IAPCanvasController::OnCreated() {
    // The first instance wins: a later one destroys its owner and returns before it can replace
    // the registered one.
    if (instance) {
        Log::Error(Format("Instance of this singleton already exists! New: {0} | Existing: {1}", Name(),
                          instance->Name()),
                   this);
        return Destroy(Owner());
    }
    instance = this;
}

void IAPCanvasController::OnFirstFrame() {
    if (_abTestSkillTree_ShopController) _abTestSkillTree_ShopController->Setup();
}

void IAPCanvasController::OnEnabled() { EconomyReports::OnIAPShopOpened(); }

void IAPCanvasController::MoveToSection(const std::string& sectionName) {
    // A request made while the screen is inactive or disabled is dropped, not kept for later.
    if (IsActiveAndEnabled())
        StartRoutine(MoveWhenLaidOut(this, sectionName));  // ends when the lobby is left
}

void IAPCanvasController::MoveToSection(ItemNames item) {
    if (item == ItemNames::Diamonds) MoveToSection("Gems");
    if (item == ItemNames::BlueCoins) MoveToSection("Coins");
    if (item == ItemNames::GreenCoins) MoveToSection("GreenCoins");
}

void IAPCanvasController::OnPurchaseClickedButCannotAfford(const Ref<CurrencySO>& currency) {
    if (currency && currency->Id == ItemNames::Diamonds) MoveToGemsSection();
}

// Takes its arguments by value because the routine resumes a frame later, when the caller's string
// may be gone. A section without products raises the same error as an unknown one.
Routine IAPCanvasController::MoveWhenLaidOut(Ref<IAPCanvasController> self, std::string sectionName) {
    co_await wait::NextFrame();
    const auto target = self->GetProductPositionByIndex(sectionName, 0);
    if (!target) throw NotFoundError("The shop has no section " + sectionName + ".");
    if (target->IsActive()) self->MoveToPosition(target);  // hidden from whoever has no use for it
}

Ref<SceneObject> IAPCanvasController::GetProductPositionByIndex(std::string_view sectionName,
                                                                int index) const {
    const auto section = std::ranges::find(_shopSections, sectionName, &ShopSection::SectionName);
    if (section == _shopSections.end() || index < 0 || index >= std::ssize(section->ProductsContainer))
        return nullptr;
    return section->ProductsContainer[static_cast<std::size_t>(index)];
}

Tween IAPCanvasController::MoveToPosition(const Ref<SceneObject>& target) {
    const Ref<RectTransform> content = _scrollRect->Content();
    // The position runs from 1 at the top to 0 at the bottom. With content 2000 high and a
    // viewport of 800, 1200 are hidden; a target 300 below the top gives 1 - 300 / 1200 = 0.75,
    // and one 1500 below is clamped to 0. Content that fits the viewport gives 1, which also
    // avoids a division by zero.
    const float above = content->WorldRect().Max().Y - RectTransform::Of(*target)->WorldRect().Max().Y;
    const float hidden = content->WorldRect().Height - _scrollRect->Viewport()->WorldRect().Height;
    const float part = hidden <= 0 ? 1 : 1 - std::clamp(above / hidden, 0.0f, 1.0f);
    // The earlier tween and any leftover scroll velocity have to stop first, or they would move
    // the same content against the new tween.
    _currentMotion.Kill();
    _scrollRect->SetVelocity({0, 0});
    _currentMotion = Tween::To(_scrollRect, &ScrollRect::VerticalNormalizedPosition,
                               &ScrollRect::SetVerticalNormalizedPosition, part, _motionTime)
                         .SetEase(Ease::InOutQuart);
    return _currentMotion;
}

}  // namespace ombrik
