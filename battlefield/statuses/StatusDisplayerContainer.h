/*
 * Declares the icons for statuses and the container that makes and cycles them. Each kind of
 * displayer names its layer as a bit, and the container uses these bits to decide which icons can
 * be seen together. Show and Hide are what the container calls for this, while Init gives a
 * displayer its status once, right after it is made.
 */
#pragma once

#include <vector>

#include "battlefield/statuses/Status.h"
#include "platform/data/Geometry.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class TroopView;
class WorldText;

// The icon of a status above a unit. Those that share a layer take turns.
class AStatusDisplayer : public Component {
    DESCRIBED_CLASS(AStatusDisplayer, Component)

public:
    virtual int Layer() const = 0;  // bits
    virtual void Init(const Status& status, TroopView& troopView) {}
    virtual void Show() { _feedback->SetActive(true); }
    virtual void Hide() { _feedback->SetActive(false); }

private:
    // Show and Hide switch only this object.
    Ref<SceneObject> _feedback;
};

class PossessionStatusDisplayer : public AStatusDisplayer {
    DESCRIBED_CLASS(PossessionStatusDisplayer, AStatusDisplayer)

public:
    // Both directions of possession map to one bit if they use this class, so they alternate
    // instead of overlapping.
    int Layer() const override { return 1; }
};

class SlowStatusDisplayer : public AStatusDisplayer {
    DESCRIBED_CLASS(SlowStatusDisplayer, AStatusDisplayer)

public:
    int Layer() const override { return 2; }
};

// Stands at the health bar and counts the seconds down.
class InvulnerableStatusDisplayer : public AStatusDisplayer {
    DESCRIBED_CLASS(InvulnerableStatusDisplayer, AStatusDisplayer)

public:
    // The layers 1, 2 and 4 have no bit in common, so icons of different kinds can stand side by
    // side. A new kind needs a free bit to do the same.
    int Layer() const override { return 4; }
    void Init(const Status& status, TroopView& troopView) override;
    void Update() override;

private:
    Ref<WorldText> _secondsText;
    // A moment on the scale of Clock::Time(), not a remaining time.
    double _endTime = 0;
};

struct StatusDisplayerForType {
    DESCRIBED_RECORD(StatusDisplayerForType)
    StatusType Type{};
    Ref<AStatusDisplayer> DisplayerPrefab;
};

// Shows an icon for each status of a unit.
class StatusDisplayerContainer : public Component {
    DESCRIBED_CLASS(StatusDisplayerContainer, Component)

public:
    void Init(TroopController& troop, TroopView& troopView, Vec3 topObjectsOffset);

private:
    struct Display {
        // Serves as the key of the entry and owns nothing. The type is qualified because the
        // member bears the same name.
        const ombrik::Status* Status;
        Ref<AStatusDisplayer> Displayer;
    };
    void OnStatusAdded(Status& status);
    void OnStatusRemoved(Status& status);
    Ref<AStatusDisplayer> PrefabFor(StatusType type) const;
    void RestartCycle();
    Routine Cycle();
    void ShowFrom(std::size_t start);

    Ref<SceneObject> _statusEffectParent;
    Vec2 _additionalOffset;
    // Seconds between two steps of the cycle.
    float _cyclingDuration = 0.5f;
    std::vector<StatusDisplayerForType> _displayerPrefabsPerTypes;

    std::vector<Display> _displayers;  // in the order in which they came
    Vec3 _topObjectsOffset;
    Ref<TroopView> _troopView;
    // Runs only while there are at least two displayers.
    RoutineHandle _cyclingCoroutine;
};

}  // namespace ombrik
