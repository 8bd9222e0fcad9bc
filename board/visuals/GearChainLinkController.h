#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "board/grid/Cell.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
enum class GameState;

// Shows how gears hang on the spinners: lines along the biggest chain, with marks at its far ends, and glows. A gear that
// joins it sends a burst through it.
class GearChainLinkController : public Component {
    DESCRIBED_CLASS(GearChainLinkController, Component)

public:
    void RefreshChainLinks();

    void OnEnabled() override;
    void OnDisabled() override { _followed.clear(); }
    void LateUpdate() override;

private:
    struct ChainLinkKey {
        Cell PegA, PegB;  // PegA is nearer to a spinner
        auto operator<=>(const ChainLinkKey&) const = default;
    };
    struct Objects {
        Ref<SceneObject> Line;
        Ref<SceneObject> Flow;
    };

    Routine Begin();
    Routine Burst(Cell origin);
    void BoardChanged(Ref<GearController> gear);
    void DragChanged(GearController& gear, bool isDragged);
    void StateChanged(GameState state);

    std::vector<ChainLinkKey> FindLinks();
    void FindBiggestChain(const std::vector<ChainLinkKey>& links);
    void RefreshGlows(const std::vector<ChainLinkKey>& links);
    void ShowLinks(const std::vector<ChainLinkKey>& links);
    void ShowTips(const std::vector<ChainLinkKey>& links);
    void HideAll();
    Ref<SceneObject> Spawn(const Ref<SceneObject>& of, Vec3 position) const;
    void Place(const ChainLinkKey& link, const Objects& objects) const;
    Ref<GearController> GearAt(Cell cell) const;  // null also for a gear that is being dragged

    Ref<SceneObject> _chainLinkPrefab;  // a line of two points
    Ref<SceneObject> _linkContainer;
    Ref<SceneObject> _chainFlowEmitterPrefab;
    float _chainFlowAngleOffsetDegrees = 0;
    Ref<SceneObject> _chainTipVfxPrefab;
    Ref<SceneObject> _chainConnectBurstVfxPrefab;
    float _chainConnectBurstWaveDelaySeconds = 0.1f;
    float _chainConnectPopScaleUpMultiplier = 1.2f;
    float _chainConnectPopScaleUpDuration = 0.1f;
    float _chainConnectPopScaleDownDuration = 0.2f;

    bool _showsChains = false;
    std::set<Cell> _chained, _biggestChain;
    std::map<ChainLinkKey, Objects> _links;
    std::map<Cell, Ref<SceneObject>> _tips;
    std::vector<Ref<GearController>> _draggedGears;
    std::vector<ScopedConnection> _followed;  // while it is enabled
};

}  // namespace ombrik
