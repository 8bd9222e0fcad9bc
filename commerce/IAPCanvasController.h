#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/names/ItemId.h"
#include "framework/screens/Screen.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class ABTestSkillTree_ShopController;
class CurrencySO;
class ScrollRect;

// Products that belong together. Code scrolls to them by this name: "Gems", "Coins".
struct ShopSection {
    DESCRIBED_RECORD(ShopSection)
    std::string SectionName;
    std::vector<Ref<SceneObject>> ProductsContainer;
};

// The shop of the lobby.
class IAPCanvasController : public Screen {
    DESCRIBED_CLASS(IAPCanvasController, Screen)

public:
    static Ref<IAPCanvasController> Instance();  // null when there is none

    void MoveToSection(const std::string& sectionName);
    void MoveToSection(ItemNames item);  // does nothing if the item has no section
    void MoveToGemsSection() { MoveToSection("Gems"); }
    void OnPurchaseClickedButCannotAfford(const Ref<CurrencySO>& currency);  // it may be null
    // Null when there is no such product.
    Ref<SceneObject> GetProductPositionByIndex(std::string_view sectionName, int index) const;
    Tween MoveToPosition(const Ref<SceneObject>& target);

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override;

private:
    static Routine MoveWhenLaidOut(Ref<IAPCanvasController> self, std::string sectionName);

    Ref<ScrollRect> _scrollRect;
    float _motionTime = 0.4f;
    std::vector<ShopSection> _shopSections;
    Ref<ABTestSkillTree_ShopController> _abTestSkillTree_ShopController;
    Tween _currentMotion;
};

}  // namespace ombrik
