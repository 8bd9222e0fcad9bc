#pragma once

#include "framework/views/BaseView.h"
#include "items/prices/TransactionSO.h"

namespace ombrik {

class Image;
class PurchaseButton;
class Text;

struct GetMoreGemsViewData : IViewData {
    Ref<TransactionSO> PurchaseTransaction;  // lacks gems; if null, Amount says how many it takes
    double Amount = 0;
    Vec2 FlyingCurrencyPosition;
    ombrik::TransactionLocation TransactionLocation{};
    std::function<void()> OnAllPacksButtonClick;
    int ConfirmationPopUpId = -1;                         // a view that closes together with this one
    Ref<TransactionSO> ReviveSmallPack, ReviveLargePack;  // offered instead of the pack that fits
};

// Says how many gems are missing, and sells the smallest pack that has enough.
class GetMoreGemsPopUp : public BasePopUp {
    DESCRIBED_CLASS(GetMoreGemsPopUp, BasePopUp)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    // The smallest pack with at least that many gems, or else the largest; null if there are none.
    static Ref<TransactionSO> GetClosestUpperGemPackProduct(double targetAmount);

private:
    double MissingGems(const GetMoreGemsViewData& data) const;
    void Offer(const Ref<PurchaseButton>& button, const Ref<TransactionSO>& pack);
    void OnAllPacksButtonClick();
    void Close();

    Ref<SceneObject> _allPacksContainer;
    Ref<Button> _allPacksButton;
    Ref<PurchaseButton> _gemsPurchaseButton;
    Ref<SceneObject> _smallPackContainer;
    Ref<PurchaseButton> _smallPackButton;
    Ref<Text> _gemsDescriptionText;
    Ref<Image> _gemsIcon;
};

}  // namespace ombrik
