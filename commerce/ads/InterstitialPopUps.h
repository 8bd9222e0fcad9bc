#pragma once

#include <functional>
#include <vector>

#include "framework/views/BaseView.h"

namespace ombrik {

class Text;

// Before an ad: the player sees it, or buys himself out of all of them.
struct PreFsPopUpViewData : IViewData {
    std::function<void()> OnContinueWithAdsButtonClicked, OnRemoveAdsButtonClicked;
};
class PreFsPopUp : public BasePopUp {
    DESCRIBED_CLASS(PreFsPopUp, BasePopUp)

public:
    void ContinueWithAds();
    void RemoveAds();

private:
    void CloseWith(std::function<void()> PreFsPopUpViewData::*action);
};

// Says that an ad comes.
class AdBreakPopUp : public BasePopUp {
    DESCRIBED_CLASS(AdBreakPopUp, BasePopUp)
};

// Sells the end of the ads. Its tags show to those who see some.
class RemoveAdsOverlay : public BaseOverlay {
    DESCRIBED_CLASS(RemoveAdsOverlay, BaseOverlay)

public:
    void OnFirstFrame() override;
    void OnEnabled() override { ShowTags(); }
    void Purchase();

private:
    void ShowTags();

    std::vector<Ref<SceneObject>> _noAdsTags;
    Ref<Text> _price;  // may be null
};

}  // namespace ombrik
