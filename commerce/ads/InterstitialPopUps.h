#pragma once

#include <functional>
#include <vector>

#include "framework/views/BaseView.h"

namespace ombrik {

class Text;

// Comes before an ad: the player watches it, or pays to have no more ads at all.
struct PreFsPopUpViewData : IViewData {
    std::function<void()> OnContinueWithAdsButtonClicked, OnRemoveAdsButtonClicked;
};
class PreFsPopUp : public BasePopUp {
    DESCRIBED_CLASS(PreFsPopUp, BasePopUp)

public:
    void OnFirstFrame() override;
    void ContinueWithAds();
    void RemoveAds();

private:
    Ref<Text> _price;
    void CloseWith(std::function<void()> PreFsPopUpViewData::*action);
};

// Says that an ad comes.
class AdBreakPopUp : public BasePopUp {
    DESCRIBED_CLASS(AdBreakPopUp, BasePopUp)
};

// Sells the end of all ads. Its tags are shown to players who see some.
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
