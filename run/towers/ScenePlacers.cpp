// Small changes of the battle's scene for players of a variant test. Each is made once, when the scene is created.

#include <string>
#include <vector>

#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "common/components/WorldObjectFollower.h"
#include "common/config/IABTest.h"
#include "framework/RemoteConfigService.h"
#include "framework/localization/Translator.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/VirtualCamera.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "run/flow/EnemyManager.h"
#include "run/towers/SiegeTowers.h"

namespace ombrik {

// Base of the changes that only apply when siege towers fight.
class AHeroBuildingPlacer : public Component {
    DESCRIBED_CLASS(AHeroBuildingPlacer, Component)

public:
    // The condition is checked once, at creation. Subclasses put their change into Place and
    // needn't check it themselves.
    void OnCreated() override {
        if (DoSiegeTowersFight()) Place();
    }

protected:
    virtual void Place() = 0;
};
DESCRIBE(AHeroBuildingPlacer)

class ABBlessingInGameGridOffset : public Component {
    DESCRIBED_CLASS(ABBlessingInGameGridOffset, Component)

public:
    void OnCreated() override {
        // Moves two things in opposite directions by the same amount: with 0.75, the camera's
        // offset rises by 0.75 and the tracking object sinks by 0.75. Both lines must use the same
        // value to stay matched. This class doesn't ask whether siege towers fight.
        _combatCameraOffset->Offset.Y += _gridLowerOffsetY;
        const Vec3 place = _cameraMotionTracking->LocalPosition();
        _cameraMotionTracking->SetLocalPosition({place.X, place.Y - _gridLowerOffsetY, place.Z});
    }

private:
    Ref<VirtualCamera> _combatCameraOffset;
    Ref<SceneObject> _cameraMotionTracking;
    float _gridLowerOffsetY = 0.75f;
};
DESCRIBE(ABBlessingInGameGridOffset, _combatCameraOffset, _cameraMotionTracking, _gridLowerOffsetY)

class ABHeroBuildingCameraOffset : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingCameraOffset, AHeroBuildingPlacer)

    void Place() override {
        // The offset only matters for a camera that follows something. X becomes 0 and Y the
        // configured height, while Z keeps the scene's value.
        if (_storeCamera->Follow)
            _storeCamera->FollowOffset = {0, _storeFollowOffsetY, _storeCamera->FollowOffset.Z};
    }

    Ref<VirtualCamera> _storeCamera;
    float _storeFollowOffsetY = 5;
};
DESCRIBE(ABHeroBuildingCameraOffset, _storeCamera, _storeFollowOffsetY)

class ABHeroBuildingCameraOrthoSize : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingCameraOrthoSize, AHeroBuildingPlacer)

    void Place() override { _camera->OrthographicSize = _orthoSize; }

    Ref<VirtualCamera> _camera;
    // Replaces the size that the camera has in the scene; it isn't a factor.
    float _orthoSize = 5;
};
DESCRIBE(ABHeroBuildingCameraOrthoSize, _camera, _orthoSize)

// Applies from the first shop or fight on.
class ABHeroBuildingPixelPerfectPPU : public Component {
    DESCRIBED_CLASS(ABHeroBuildingPixelPerfectPPU, Component)

public:
    void OnFirstFrame() override {
        if (!DoSiegeTowersFight()) return;
        const auto states = GameStateManager::Instance();
        // Subscribing has to come before the direct call. StateChanged removes its own handler
        // once it has applied the value, so in the opposite order a handler added afterwards would
        // stay connected.
        states->OnStateChanged.Add(this, &ABHeroBuildingPixelPerfectPPU::StateChanged);
        // The scene may already be in a shop or fight, and then no change of state would report
        // it.
        StateChanged(states->CurrentGameState());
    }

private:
    void StateChanged(GameState state) {
        // Other phases leave the handler connected, so it keeps waiting for the first shop or
        // fight.
        if (state != GameState::Combat && state != GameState::Store) return;
        _camera->PixelsPerUnit = _gameplayAssetsPPU;
        // The value is needed once, so later changes of state no longer reach this component.
        GameStateManager::Instance()->OnStateChanged.Remove(this,
                                                            &ABHeroBuildingPixelPerfectPPU::StateChanged);
    }

    Ref<PixelPerfectCamera> _camera;
    int _gameplayAssetsPPU = 100;
};
DESCRIBE(ABHeroBuildingPixelPerfectPPU, _camera, _gameplayAssetsPPU)

class ABHeroBuildingPosition : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingPosition, AHeroBuildingPlacer)

    void Place() override { _target->SetLocalPosition(_position); }

    Ref<SceneObject> _target;
    // A complete local position, not a shift: all three coordinates of the target are replaced.
    Vec3 _position;
};
DESCRIBE(ABHeroBuildingPosition, _target, _position)

class ABHeroBuildingScaler : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingScaler, AHeroBuildingPlacer)

    void Place() override { _target->SetLocalScale(_scale); }

    Ref<SceneObject> _target;
    // Replaces the target's scale instead of multiplying it. A target that the scene scales by 2
    // therefore goes back to 1 if this default is kept.
    Vec3 _scale{1, 1, 1};
};
DESCRIBE(ABHeroBuildingScaler, _target, _scale)

class ABHeroBuildingSpawnRange : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingSpawnRange, AHeroBuildingPlacer)

    void Place() override {
        // All four ranges are overwritten without a check, so each of them has to be configured,
        // even if only one should differ from the scene.
        _allyManager->SetSpawnRange(_allySpawnRange);
        _allyManager->SetNearCenterSpawnRange(_allyNearCenterSpawnRange);
        _enemyManager->SetSpawnRange(_enemySpawnRange);
        _enemyManager->SetNearCenterSpawnRange(_enemyNearCenterSpawnRange);
    }

    Ref<AllyManager> _allyManager;
    Ref<EnemyManager> _enemyManager;
    Vec2 _allySpawnRange, _allyNearCenterSpawnRange, _enemySpawnRange, _enemyNearCenterSpawnRange;
};
DESCRIBE(ABHeroBuildingSpawnRange, _allyManager, _enemyManager, _allySpawnRange, _allyNearCenterSpawnRange,
         _enemySpawnRange, _enemyNearCenterSpawnRange)

class ABHeroBuildingTranslatorKey : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingTranslatorKey, AHeroBuildingPlacer)

    void Place() override {
        // An empty key means that the text stays as it is in the scene.
        if (!_heroBuildingKey.empty()) _translator->Key = _heroBuildingKey;
    }

    Ref<Translator> _translator;
    std::string _heroBuildingKey;
};
DESCRIBE(ABHeroBuildingTranslatorKey, _translator, _heroBuildingKey)

class ABHeroBuildingWorldObjectFollowerOffset : public AHeroBuildingPlacer {
    DESCRIBED_CLASS(ABHeroBuildingWorldObjectFollowerOffset, AHeroBuildingPlacer)

    void Place() override { _target->SetOffset(_offset); }

    Ref<WorldObjectFollower> _target;
    // Replaces the follower's offset and isn't added to it.
    Vec3 _offset;
};
DESCRIBE(ABHeroBuildingWorldObjectFollowerOffset, _target, _offset)

class ABShopPlacer : public Component {
    DESCRIBED_CLASS(ABShopPlacer, Component)

public:
    void OnCreated() override {
        // A shift relative to the scene: a shop at height 2 with an offset of -0.5 ends at 1.5.
        // The default of 0 leaves it in place. It applies whether or not siege towers fight.
        _purchaseShop->SetLocalPosition(_purchaseShop->LocalPosition() + Vec3{0, _purchaseShopYOffset, 0});
    }

private:
    Ref<SceneObject> _purchaseShop;
    float _purchaseShopYOffset = 0;
};
DESCRIBE(ABShopPlacer, _purchaseShop, _purchaseShopYOffset)

class ABStoreCameraPlacer : public Component {
    DESCRIBED_CLASS(ABStoreCameraPlacer, Component)

public:
    void OnCreated() override {
        // Unlike ABHeroBuildingCameraOffset, this sets Z to 0 as well and takes its height from
        // the code. If both change the same camera, the one that runs last wins.
        if (_storeCameraConfig->Follow) _storeCameraConfig->FollowOffset = {0, 3.5f, 0};
    }

private:
    Ref<VirtualCamera> _storeCameraConfig;
};
DESCRIBE(ABStoreCameraPlacer, _storeCameraConfig)

// The two pictures of an image: for players in the test, and for all others.
struct ImageToggle {
    DESCRIBED_RECORD(ImageToggle)
    Ref<ombrik::Image> Image;
    // The image always gets one of the two, so both have to be set, even if one equals the picture
    // in the scene.
    Ref<Sprite> EnabledSprite, DisabledSprite;
};
DESCRIBE(ImageToggle, Image, EnabledSprite, DisabledSprite)

class ABTestToggleBehaviour : public Component {
    DESCRIBED_CLASS(ABTestToggleBehaviour, Component)

public:
    void OnFirstFrame() override {
        // The test is found in two steps: the name gives a class, and the class gives its
        // configuration. An unknown name and a configuration that isn't an IABTest both end as
        // null.
        const auto* record = Type::Find(_abTest);
        const auto test = record ? GetRemoteConfigService()->Find(*record).As<IABTest>() : nullptr;
        // Thrown before the first image is touched, so a misspelled name shows up at once and not
        // as a wrong picture. This happens even if the list of images is empty.
        if (!test) throw NotFoundError("There is no variant test " + _abTest + ".");
        for (const ImageToggle& toggle : _imagesToToggle)
            toggle.Image->SetSprite(test->IsEnabled() ? toggle.EnabledSprite : toggle.DisabledSprite);
    }

private:
    std::string _abTest;  // the name of its remote configuration's class
    std::vector<ImageToggle> _imagesToToggle;
};
DESCRIBE(ABTestToggleBehaviour, _abTest, _imagesToToggle)

}  // namespace ombrik
