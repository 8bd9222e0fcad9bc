#pragma once

#include "commerce/prices/IAPButtonController.h"
#include "common/names/BlessingType.h"
#include "framework/popups/Popup.h"

namespace ombrik {

class AudioSource;
class BlessingData;
class Image;
class PurchaseButton;
class UIProgressBar;

// One blessing: its bonus, the progress towards its next level, and the video that starts it.
class BlessingsDisplay : public Component {
    DESCRIBED_CLASS(BlessingsDisplay, Component)

public:
    void Initialize(BlessingType type, bool isInGame);
    void Refresh();

    void Update() override;

private:
    BlessingData& Data() const;
    void RefreshTimer();
    void ShowPrice() const;

    Ref<Text> _name;  // may be null
    Ref<Text> _descriptionBonus, _level, _fillBarText, _timer;
    Ref<Image> _icon;
    Ref<SceneObject> _backgroundActive, _backgroundDisabled;
    Ref<UIProgressBar> _fillBar;
    Ref<PurchaseButton> _rvButton;
    Ref<SceneObject> _watch, _priceText;  // on it
    Ref<AudioSource> _started;
    BlessingType _blessingType{};
    bool _isTimerRunning = false;
    ScopedConnection _subLevel, _price;
};

// Sells all three blessings for ever.
class BlessingIAPController : public IAPButtonController {
    DESCRIBED_CLASS(BlessingIAPController, IAPButtonController)

public:
    std::string IAPProductKey() const override;
    bool CanBePurchased() const override;

protected:
    void PurchaseCompleted() override;
    void InitializationCompleted(bool works) override;
};

// Here blessings are started, in the lobby and in a run, which is paused meanwhile.
class BlessingsPopUp : public Popup {
    DESCRIBED_CLASS(BlessingsPopUp, Popup)

public:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();
    void ShowHint() const;

    Ref<Text> _hint;                                        // how long one lasts
    std::vector<Ref<BlessingsDisplay>> _blessingsDisplays;  // by their types
    Ref<BlessingIAPController> _blessingIAPController;
    std::vector<Ref<SceneObject>> _noAdsTags;  // shown if the purchase also ends the adverts
    bool _stopsRun = false;
    ScopedConnection _purchase;
};

}  // namespace ombrik
