#pragma once

#include <optional>
#include <string>

#include "framework/popups/PopupBuilder.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AccessControlButton;
class FeatureUnlockedPopup;
class Image;
class LayoutElement;

class IUnlockable {
public:
    virtual ~IUnlockable() = default;
    virtual bool IsUnlock() const = 0;
    virtual bool IsForshadowing() const = 0;  // still locked, but visible
    Event<bool> OnUnlock;
};

// Keeps a feature of the lobby locked until the player has reached it, and then unlocks it for good. It stands on the
// feature's button. The unlocking waits for the lobby, which presents it with a popup: see FeatureUnlockerService.
class FeatureLocker : public Component, public IUnlockable {
    DESCRIBED_CLASS(FeatureLocker, Component)

public:
    std::string LockId;

    bool IsUnlocked();  // reads the save
    bool IsUnlock() const override { return _isUnlock; }
    bool IsForshadowing() const override { return _isForshadowing; }
    bool HasAccess() const;
    bool CheckUnlock();  // whether it should be unlocked now
    // Unlocks the feature. Returns the popup that presents it, if there is one.
    std::optional<PopupBuilder<FeatureUnlockedPopup>> TryUnlock();
    void UnlockAnimationTest() { RequestUnlockPopup(); }  // shows the popup, but unlocks nothing

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual void OnLockedTabClicked();
    virtual void OnUnlockComplete();
    virtual bool ShouldTabBeUnlocked() const { return false; }
    virtual bool ShouldTabBeForeshadowed() const { return false; }

    void UpdateAccessState();

    std::string _lockReason;  // the key of the text that a press on the locked button shows
    bool _useDefaultPopupPosition = false;

private:
    PopupBuilder<FeatureUnlockedPopup> RequestUnlockPopup();
    void Clicked(bool hasAccess);
    void FeatureUnlocked(std::string lockId);
    static Task<> PlayUnlockAnimation(Ref<FeatureLocker> self, Ref<FeatureUnlockedPopup> popup);
    static Task<> FinishUnlock(Ref<FeatureLocker> self);
    void SetTakesRoom(bool takesRoom);

    Ref<AccessControlButton> _accessButton;
    bool _canDriveUnlock = true;  // false: it only follows another lock with the same id
    bool _hasFeatureUnlockPopup = false;
    int _popupPriority = 1;
    std::string _featureUnlockTextLocKey;
    Ref<Image> _targetImage;  // the popup's picture flies there
    AuthoredEvent<> _onUnlocked;
    Ref<LayoutElement> _layoutElement;
    bool _isUnlocking = false;
    bool _isUnlock = false;
    bool _isForshadowing = false;
};

// Unlocks at a level of the campaign. The locked button may be shown some levels earlier.
class LevelFeatureLocker : public FeatureLocker {
    DESCRIBED_CLASS(LevelFeatureLocker, FeatureLocker)

public:
    void SetUnlockLevel(int level) { _unlockLevel = level; }

protected:
    void OnLockedTabClicked() override;
    bool ShouldTabBeUnlocked() const override;
    bool ShouldTabBeForeshadowed() const override;

private:
    int _unlockLevel = 0;       // counted over all chapters
    int _foreshadowLevel = -1;  // -1: never
};

}  // namespace ombrik
