#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "liveops/conditions/Conditionnal.h"
#include "liveops/conditions/Conditions.h"

namespace ombrik::Tesker::Shop {

struct RewardItem {
    DESCRIBED_RECORD(RewardItem)
    void OnRead();  // turns "PLI.Gems" into "gems"

    std::string Id;
    std::string Name;
    int Quantity = 0;
};

struct Reward {
    DESCRIBED_RECORD(Reward)
    std::string Id;
    std::string Name;
    std::vector<RewardItem> Items;
};

struct Price {
    DESCRIBED_RECORD(Price)
    const std::string& GetProductIAPId() const { return AndroidProductId; }

    std::string Type;
    std::string AppleProductId;
    std::string AndroidProductId;
};

// Something that the shop sells for real money.
class Product : public Conditionnal {
public:
    enum class Size { SMALL, MEDIUM, LARGE, EXTRA_LARGE };

    void CompletePurchase();
    void StopPurchase();

    std::string Id;
    std::string Name;
    Shop::Reward Reward;
    Shop::Price Price;
    int ProductIndex = 0;  // in its section
    Size Size = Size::EXTRA_LARGE;
    Event<bool> OnPurchaseCompleted;                              // whether it was bought
    Event<std::string, std::shared_ptr<IFeature>> StatusChanged;  // the feature is always null

private:
    const std::string& OwnId() const override { return Id; }
    Statuses& StatusesForConditions() override { return StatusChanged; }
};

struct ProductDTO {
    DESCRIBED_RECORD(ProductDTO)
    void OnRead() const;  // refuses a product that gives nothing
    std::shared_ptr<Product> ToValidProduct(int index) const;

    std::string Id;
    std::string TechnicalName;
    std::string Name;
    std::string Type;
    std::optional<Shop::Reward> Reward;
    Shop::Price Price;
    std::vector<std::string> Tags;
    std::optional<Tesker::Conditions> Conditions;
};

struct ShopSections {
    DESCRIBED_RECORD(ShopSections)
    std::string Id;
    std::string Name;
    std::vector<ProductDTO> Purchasable;
    int SectionIndex = 0;
    std::vector<std::shared_ptr<Product>> Products;  // created from the entries
};

class GameShop : public Described {
    DESCRIBED_CLASS(GameShop, Described)

public:
    void SetupSections();  // call it after reading
    // Where the player came from, for analytics.
    void SetSource(std::string id, std::string name);
    const ShopSections* GetSectionByProductId(const std::string& productId) const;  // null when there is none

    std::string Id;
    std::string Name;
    bool IsDefaultStore = false;
    std::vector<ShopSections> Sections;
    std::vector<std::shared_ptr<Product>> ShopProducts;  // of all sections
    std::string SourceId;
    std::string SourceName;
};

struct ShopSource {
    std::string Id;
    std::string Name;
};

}  // namespace ombrik::Tesker::Shop
