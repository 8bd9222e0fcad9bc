#pragma once

#include <limits>
#include <string>
#include <vector>

#include "persistence/records/ProgressSaves.h"
#include "progression/locks/FeatureLocker.h"

namespace ombrik {

class Button;
class Clickable;
class Sprite;

DESCRIBED_ENUM(OverrideLockType, CustomString, CustomLevel)

// Keeps a button at the side of the lobby locked until a level of the campaign, or until a feature of the
// WorldMetaLockService is unlocked. Tabs use a FeatureLocker instead;
// with both on one button the feature would be presented twice.
class LockedTabButtonController : public Component, public IUnlockable {
    DESCRIBED_CLASS(LockedTabButtonController, Component)

public:
    bool IsUnlock() const override { return _isUnlock; }
    bool IsForshadowing() const override { return false; }
    int NumberLevelsToUnlock() const { return numberLevelsToUnlock; }
    const std::string& LockId() const { return lockID; }

    void Evaluate();
    void LockThisForever();   // for a feature that isn't available at all
    bool IsUnlocked() const;  // reads the save

    void OnEnabled() override;
    void OnFirstFrame() override;

private:
    bool IsFeatureOpen() const;
    void ItemUnlocked(const UnlockDetail& detail);
    void OnUnlocked();
    static Task<> FeatureUnlockPopupAnim(Ref<LockedTabButtonController> self,
                                         Ref<FeatureUnlockedPopup> popup);
    void OnUnlockedEnd();
    void Unlock();
    void ShowLocked();
    void ShowParents(bool isUnlocked);
    void ShowExtras(bool isShown);
    void OnPressedLocked();
    std::string LockReason() const;  // empty: no text is shown
    void SetIgnoreLayout(bool ignores);

    bool useLockID = false;
    int numberLevelsToUnlock = 5;
    std::string lockID;                                                    // in the WorldMetaLockService
    int forceUnlockAfterNumberOfLevels = std::numeric_limits<int>::max();  // even if the feature stays locked
    std::string uniqueIDForUnlockDisplay;
    Ref<SceneObject> lockedParent, unlockedParent;
    Ref<Button> button;  // may be null
    bool overrideLockReasonDisplay = false;
    OverrideLockType overrideLockType{};
    std::string localizationKeyForLockOverride;
    int overrideLevel = 0;
    bool _shouldShowFeatureUnlockPopup = false;
    std::string _featureUnlockTextLocKey;
    Ref<Image> unlockedFeatureTargetImage;            // the popup's picture flies there
    Ref<Sprite> overrideUnlockedFeatureTargetSprite;  // this and the target may be null
    AuthoredEvent<> _onFeatureUnlockPopupCloseCallback;
    std::vector<Ref<SceneObject>> additionalLockItems, deactivateWhenLocked;
    Ref<LayoutElement> _layoutElement;  // may be null

    bool _lockForever = false;
    bool _isUnlock = false;
    bool _didShowPopup = false;
    double _lastClickTime = -std::numeric_limits<double>::infinity();
    Ref<Clickable> trigger;  // gets presses while the button is disabled
};

}  // namespace ombrik
