/*
 * Turns the shop's JSON into products and reports how a purchase ended. The descriptions tie JSON
 * names to fields, and the OnRead hooks tidy or refuse what was read. SetupSections then creates
 * the products from the entries, so it has to run before a product can be found by its id or in
 * the shop's list.
 */
#include "liveops/shop/GameShop.h"

#include <algorithm>

#include "liveops/offers/IFeature.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker::Shop {

DESCRIBE(RewardItem, (Id, "id"), (Name, "name"), (Quantity, "quantity"))
DESCRIBE(Reward, (Id, "id"), (Name, "name"), (Items, "items"))
DESCRIBE(Price, (Type, "type"), (AppleProductId, "appleProductId"), (AndroidProductId, "androidProductId"))
DESCRIBE(ProductDTO, (Id, "id"), (TechnicalName, "technicalName"), (Name, "name"), (Type, "type"),
         (Reward, "reward"), (Price, "price"), (Tags, "tags"), (Conditions, "conditions"))
DESCRIBE(ShopSections, (Id, "id"), (Name, "name"), (Purchasable, "purchasable"))
DESCRIBE(GameShop, (Id, "id"), (Name, "name"), (IsDefaultStore, "isdefaultstore"), (Sections, "sections"))

void RewardItem::OnRead() {
    // A name without the prefix is kept as it is, capitals included.
    if (!Name.starts_with("PLI.")) return;
    const std::string name = Name.substr(4);
    // Keeps the part up to the next dot: "PLI.Gems.Big" becomes "gems". Without another dot the
    // whole rest is taken.
    Name = ToLower(name.substr(0, name.find('.')));
}

// ToValidProduct relies on this refusal, as it reads the reward without a test.
void ProductDTO::OnRead() const {
    if (!Reward) throw JsonError("the product \"" + Id + "\" has no reward");
}

std::shared_ptr<Product> ProductDTO::ToValidProduct(int index) const {
    auto product = std::make_shared<Product>();
    product->Id = Id;
    product->Name = Name;
    product->Reward = *Reward;
    product->Price = Price;
    product->Tags = Tags;
    product->ProductIndex = index;
    // One, two or three items give SMALL, MEDIUM or LARGE. No items or more than three leave the
    // default, EXTRA_LARGE.
    if (const std::size_t count = Reward->Items.size(); count >= 1 && count <= 3)
        product->Size = static_cast<enum Product::Size>(count - 1);
    // Comes after the id is set, since the product's OwnId returns it to the base class.
    if (Conditions) Conditions->ToConditions(*product, EntityType::ShopEntry);
    return product;
}

void Product::CompletePurchase() {
    Grindle::AddTANSessionContextParameter("offer_id", "");
    OnPurchaseCompleted.Raise(true);
    // Conditions listen to this event through StatusesForConditions. StopPurchase doesn't raise
    // it, so they hear nothing of a purchase that was stopped.
    StatusChanged.Raise(std::string(FeatureStatus::PurchaseRewarded), nullptr);
}

void Product::StopPurchase() {
    Grindle::AddTANSessionContextParameter("offer_id", "");
    OnPurchaseCompleted.Raise(false);
}

void GameShop::SetupSections() {
    // Both lists are cleared first, so a second call rebuilds the products and doesn't double
    // them. Products that others still hold live on, but are no longer the shop's.
    ShopProducts.clear();
    for (std::size_t i = 0; i < Sections.size(); ++i) {
        ShopSections& section = Sections[i];
        section.SectionIndex = static_cast<int>(i);
        section.Products.clear();
        for (const ProductDTO& entry : section.Purchasable)
            section.Products.push_back(entry.ToValidProduct(static_cast<int>(section.Products.size())));
        // The shop's list and the sections share the same product objects.
        ShopProducts.insert(ShopProducts.end(), section.Products.begin(), section.Products.end());
    }
}

void GameShop::SetSource(std::string id, std::string name) {
    SourceId = std::move(id);
    SourceName = std::move(name);
}

// The result points into Sections and is valid only until that list is changed or replaced. If an
// id occurs twice, the first section wins.
const ShopSections* GameShop::GetSectionByProductId(const std::string& productId) const {
    const auto found = std::ranges::find_if(Sections, [&](const ShopSections& section) {
        return std::ranges::any_of(section.Products,
                                   [&](const auto& product) { return product->Id == productId; });
    });
    return found == Sections.end() ? nullptr : &*found;
}

}  // namespace ombrik::Tesker::Shop
