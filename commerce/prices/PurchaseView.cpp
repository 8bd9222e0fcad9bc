/*
 * Fills in what surrounds a purchase button: its header, and views of what its settings give. A
 * single drop goes to a view that is already in place, while several get a new view each. Without
 * settings, only the header is set.
 */
#include "commerce/prices/PurchaseView.h"

#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "items/views/ItemView.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(PurchaseView, _headerLoc, PurchaseButton, (_dropViewPrefab, Optional), (_dropViewParent, Optional),
         (_dropView, Optional))

void PurchaseView::Initialize() {
    if (!_headerLoc.empty()) PurchaseButton->SetHeaderText(Localization::GetTranslation(_headerLoc));
    const auto& settings = PurchaseButton->Settings();
    if (!settings) return;
    const auto drops = settings->Result->GetDrops();
    if (drops.size() == 1 && _dropView) _dropView->Initialize(*drops.front());
    if (drops.size() < 2 || !_dropViewParent) return;
    while (_dropViewParent->ChildCount() > 0) DestroyNow(_dropViewParent->Child(0));
    // The parent was emptied first, so running this again doesn't pile up views.
    for (const auto& drop : drops) Instantiate(_dropViewPrefab, _dropViewParent)->Initialize(*drop);
}

}  // namespace ombrik
