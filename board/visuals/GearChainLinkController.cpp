/*
 * Rebuilds the picture of the chains from the board whenever a gear changes, is picked up or put
 * down, or the game enters a fitting state. Each rebuild collects the gears attached to spinners,
 * derives directed links between neighbours, picks the biggest linked group, and then updates
 * glows, lines and tips. These steps must run in that order, since the later ones read the sets
 * filled by the earlier ones. Between rebuilds, LateUpdate only moves the existing objects along
 * with their gears.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <set>
#include <utility>
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/Cell.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/visuals/ChainWaves.h"
#include "common/config/BoardVariants.h"
#include "common/pooling/ResourceManager.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Event.h"
#include "platform/data/Describe.h"
#include "platform/draw/LineRenderer.h"
#include "platform/scene/Component.h"

namespace ombrik {

namespace {

// With gears at 0 and 1 the line runs from 0.38 to 0.62. The value must stay below 0.5, or the two
// ends would cross and the line would point backwards.
constexpr float RimAt = 0.38f;  // as a part of the way from one gear to the next

}  // namespace

// Shows how gears hang on the spinners: lines along the biggest chain, with marks at its far ends, and glows. A gear that
// joins it sends a burst through it.
class GearChainLinkController : public Component {
    DESCRIBED_CLASS(GearChainLinkController, Component)

public:
    // Safe to repeat: objects of links that still exist are kept, and only the differences are
    // spawned or switched off.
    void RefreshChainLinks() {
        const auto board = GearGridController::Instance();
        if (!board || !BaseGameContext::TryGet<RemoteConfigService>()) return;  // the game is ending
        if (!GetRemoteConfiguration<ABTestingChainVisualsConfig>()->ChainVisualsEnabled) {
            HideAll();
            return;
        }
        const GameState state = GameStateManager::Instance()->CurrentGameState();
        // In other states this leaves everything as it is; hiding is up to StateChanged.
        if (state != GameState::Combat && state != GameState::Store) return;
        // HideAll does nothing unless this is set, so it has to be set before anything is shown.
        _showsChains = true;
        _chained.clear();
        // Spinners are left out, so two gears joined only through a spinner are not neighbours in
        // a chain.
        board->ForEachGear([this](GearController& gear) {
            if (!gear.As<GearSpinnerController>() && gear.VariableStateModule().IsAttachedToSpinner())
                _chained.insert(gear.CurrentPeg()->Cell);
        });
        const auto links = FindLinks();
        FindBiggestChain(links);
        RefreshGlows(links);
        ShowLinks(links);
        ShowTips(links);
    }

    void OnEnabled() override { StartRoutine(Begin()); }
    void OnDisabled() override { _followed.clear(); }
    // Gears can move without a change on the board, so lines and tips are placed anew in each
    // frame. If an end is gone or in the hand, its objects stay where they were.
    void LateUpdate() override {
        for (const auto& [link, objects] : _links) Place(link, objects);
        for (const auto& [cell, tip] : _tips) {
            if (const auto gear = GearAt(cell); gear && tip) tip->SetPosition(gear->Position());
        }
    }

private:
    // The direction is part of the key: the same two cells the other way round make a different
    // link, with objects of its own.
    struct ChainLinkKey {
        Cell PegA, PegB;  // PegA is nearer to a spinner
        auto operator<=>(const ChainLinkKey&) const = default;
    };
    // Either may be null, so each use checks first.
    struct Objects {
        Ref<SceneObject> Line;
        Ref<SceneObject> Flow;
    };

    // Subscribes only once both managers exist. The refresh at the end catches up with whatever
    // happened on the board before that.
    Routine Begin() {
        co_await wait::Until([] { return GearGridController::Instance() && GameStateManager::Instance(); });
        const auto follow = [this](auto& event, auto method) {
            _followed.emplace_back(event.Add(this, method));
        };
        follow(GearGridController::Instance()->OnGearChangedOnBoard, &GearChainLinkController::BoardChanged);
        follow(GearGridController::Instance()->OnAnyGearDragStateChanged,
               &GearChainLinkController::DragChanged);
        follow(GameStateManager::Instance()->OnStateChanged, &GearChainLinkController::StateChanged);
        RefreshChainLinks();
    }
    Routine Burst(Cell origin) {
        // The waves are computed once from the chain as it is now, so later refreshes don't
        // disturb a burst that is under way.
        const ChainWaves waves(origin, _biggestChain);
        for (int wave = 0; wave <= waves.Last(); ++wave) {
            // Wave 0 plays at once. With a delay of 0.1 seconds, wave 3 follows after about 0.3
            // seconds.
            if (wave > 0) co_await wait::Seconds(_chainConnectBurstWaveDelaySeconds);
            for (const Cell cell : waves.At(wave)) {
                // Looked up only when the wave arrives: a cell whose gear has left by then is
                // skipped by PlayBurst.
                const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
                ChainWaves::PlayBurst(peg, _chainConnectBurstVfxPrefab, _linkContainer,
                                      _chainConnectPopScaleUpMultiplier, _chainConnectPopScaleUpDuration,
                                      _chainConnectPopScaleDownDuration);
            }
        }
    }
    void BoardChanged(Ref<GearController> gear) {
        // Must come before the test below, which asks whether the gear belongs to the new biggest
        // chain. After HideAll that chain is empty, so no burst starts while chains are hidden.
        RefreshChainLinks();
        const auto peg = gear ? gear->CurrentPeg() : nullptr;
        if (peg && _biggestChain.contains(peg->Cell)) StartRoutine(Burst(peg->Cell));
    }
    // Links to the gear in the player's hand are hidden until it is put down.
    void DragChanged(GearController& gear, bool isDragged) {
        if (isDragged)
            _draggedGears.emplace_back(&gear);
        else
            std::erase(_draggedGears, Ref<GearController>(&gear));
        // Comes after the list has changed, because GearAt consults it to decide which links and
        // glows may show.
        RefreshChainLinks();
    }
    void StateChanged(GameState state) {
        if (state == GameState::Combat || state == GameState::Store)
            RefreshChainLinks();
        else
            HideAll();
    }

    // Links between neighbours of a chain, leading away from the spinners.
    std::vector<ChainLinkKey> FindLinks() {
        std::vector<Cell> besideSpinners;
        for (const Cell cell : _chained) {
            const bool isBeside = std::ranges::any_of(Cell::Sides, [&](Cell offset) {
                const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell + offset);
                return peg && peg->GearDisplay() && peg->GearDisplay()->As<GearSpinnerController>();
            });
            if (isBeside) besideSpinners.push_back(cell);
        }
        // All starting cells spread at once, so a gear between two spinners gets its distance to
        // the nearer one.
        const auto distances = ChainWaves::Spread(besideSpinners, _chained);
        const auto distance = [&](Cell cell) {
            const auto found = distances.find(cell);
            // A cell that the waves don't reach counts as farthest, so a link to a reached cell
            // would lead towards it.
            return found == distances.end() ? std::numeric_limits<int>::max() : found->second;
        };
        std::vector<ChainLinkKey> links;
        for (const Cell cell : _chained) {
            // Looking only right and below finds each pair of neighbours once; all four sides
            // would give each pair twice.
            for (const Cell offset : {Cell::Right, Cell::Below}) {
                const Cell other = cell + offset;
                if (!_chained.contains(other)) continue;
                // At equal distances the cell being visited stays first, so the direction is the
                // same on each refresh of an unchanged board.
                links.push_back(distance(other) < distance(cell) ? ChainLinkKey{other, cell}
                                                                 : ChainLinkKey{cell, other});
            }
        }
        return links;
    }
    // If two are equally large, there is no biggest one.
    void FindBiggestChain(const std::vector<ChainLinkKey>& links) {
        std::set<Cell> linked;
        for (const auto& [from, to] : links) linked.insert({from, to});
        _biggestChain.clear();
        std::size_t largest = 0;
        while (!linked.empty()) {
            std::set<Cell> group;
            for (const auto& [cell, wave] : ChainWaves::Spread({*linked.begin()}, linked)) group.insert(cell);
            for (const Cell cell : group) linked.erase(cell);
            // Must stand before the next test, which also skips equal sizes. Groups of 3 and 3
            // leave the result empty; a later group of 5 would still win, and after a 5 the two
            // groups of 3 change nothing.
            if (group.size() == largest) _biggestChain.clear();
            if (group.size() <= largest) continue;
            largest = group.size();
            _biggestChain = std::move(group);
        }
    }
    void RefreshGlows(const std::vector<ChainLinkKey>& links) {
        std::set<Cell> linked;
        for (const auto& [from, to] : links) linked.insert({from, to});
        GearGridController::Instance()->ForEachGear([&](GearController& gear) {
            const Cell cell = gear.CurrentPeg()->Cell;
            GearVisualModule& visuals = gear.VisualModule();
            if (gear.As<GearSpinnerController>()) {
                // Linked gears of any chain count here, not just those of the biggest one.
                visuals.SetSpinnerFeedingGlow(std::ranges::any_of(
                    Cell::Sides, [&](Cell offset) { return linked.contains(cell + offset); }));
                return;
            }
            const bool isInHand = !GearAt(cell);
            // For a gear that is attached to a spinner but touches no other attached gear. If it
            // is the only attached gear on the board, it doesn't glow.
            visuals.SetSoloConnectedGlow(!isInHand && _chained.size() > 1 && _chained.contains(cell) &&
                                         !linked.contains(cell));
            visuals.SetChainLinkGlow(!isInHand && _biggestChain.contains(cell));
        });
    }
    void ShowLinks(const std::vector<ChainLinkKey>& links) {
        // Moves the old links aside; those still wanted are taken back one by one, and what
        // remains in the end is out of date.
        auto stale = std::exchange(_links, {});
        for (const ChainLinkKey& link : links) {
            // Testing one end is enough, since both ends of a link belong to the same group. A
            // link with an end in the hand is left out and so gets hidden below.
            if (!_biggestChain.contains(link.PegA) || !GearAt(link.PegA) || !GearAt(link.PegB)) continue;
            // Extracting takes the entry out of the stale map, which keeps its objects from being
            // switched off below.
            auto known = stale.extract(link);
            if (known.empty()) {
                const Vec3 place = GearAt(link.PegA)->Position();
                _links[link] = {Spawn(_chainLinkPrefab, place), Spawn(_chainFlowEmitterPrefab, place)};
            } else {
                _links.insert(std::move(known));
            }
            Place(link, _links[link]);
        }
        for (const auto& [link, objects] : stale) {
            if (objects.Line) objects.Line->SetActive(false);
            if (objects.Flow) objects.Flow->SetActive(false);
        }
    }
    // Marks gears at which a link ends and none begins.
    void ShowTips(const std::vector<ChainLinkKey>& links) {
        auto stale = std::exchange(_tips, {});
        for (const auto& [from, end] : links) {
            const bool goesOn =
                std::ranges::any_of(links, [&](const ChainLinkKey& other) { return other.PegA == end; });
            const auto gear = GearAt(end);
            // Two links may end at the same gear, as at the far corner of a square of four; the
            // last test keeps it from getting a second mark.
            if (goesOn || !_biggestChain.contains(end) || !gear || _tips.contains(end)) continue;
            const auto known = stale.extract(end);
            _tips[end] = known.empty() ? Spawn(_chainTipVfxPrefab, gear->Position()) : known.mapped();
        }
        for (const auto& [cell, tip] : stale) {
            if (tip) tip->SetActive(false);
        }
    }
    void HideAll() {
        // Reads and resets the flag in one step, so repeated calls while nothing is shown cost
        // nothing.
        if (!std::exchange(_showsChains, false)) return;
        _biggestChain.clear();
        // With no links wanted, all the present ones become stale and are switched off; the same
        // goes for the tips.
        ShowLinks({});
        ShowTips({});
        if (const auto board = GearGridController::Instance()) {
            board->ForEachGear([](GearController& gear) {
                gear.VisualModule().SetSoloConnectedGlow(false);
                gear.VisualModule().SetChainLinkGlow(false);
                gear.VisualModule().SetSpinnerFeedingGlow(false);
            });
        }
    }
    // May return null, so callers keep the result but check it before use. New objects take the
    // scale of the board.
    Ref<SceneObject> Spawn(const Ref<SceneObject>& of, Vec3 position) const {
        const auto object = ResourceManager::SpawnFromPool(of, position, _linkContainer);
        const float scale = GearGridController::Instance()->Scale();
        if (object) object->SetLocalScale({scale, scale, scale});
        return object;
    }
    void Place(const ChainLinkKey& link, const Objects& objects) const {
        const auto from = GearAt(link.PegA), to = GearAt(link.PegB);
        if (!from || !to) return;
        // Leads from rim to rim, so that it covers nothing on the gears.
        const Vec3 way = to->Position() - from->Position();
        const Vec3 start = from->Position() + way * RimAt, end = to->Position() - way * RimAt;
        if (objects.Line) objects.Line->GetComponent<LineRenderer>()->SetPoints({start, end});
        if (!objects.Flow) return;
        // atan2 gives radians, while the rotation is set in degrees: a way straight to the right
        // gives 0, one along positive Y gives 90. The offset is then added to it.
        const float angle = std::atan2(way.Y, way.X) * 180 / std::numbers::pi_v<float>;
        objects.Flow->SetPosition(start);
        objects.Flow->SetRotation(Quaternion::FromEuler({0, 0, angle + _chainFlowAngleOffsetDegrees}));
    }
    // Null also for a gear that is being dragged
    Ref<GearController> GearAt(Cell cell) const {
        const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
        const auto gear = peg ? peg->GearDisplay() : nullptr;
        // All drawing goes through this test, which is how links, tips and glows leave out a gear
        // in the hand although its cell may still be in the chain.
        return std::ranges::find(_draggedGears, gear) == _draggedGears.end() ? gear : nullptr;
    }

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
    // The first holds all gears attached to spinners, even single ones; the second is empty when
    // no gears are linked or the largest groups tie.
    std::set<Cell> _chained, _biggestChain;
    std::map<ChainLinkKey, Objects> _links;
    std::map<Cell, Ref<SceneObject>> _tips;
    // Filled and emptied by DragChanged alone.
    std::vector<Ref<GearController>> _draggedGears;
    std::vector<ScopedConnection> _followed;  // while it is enabled
};
DESCRIBE(GearChainLinkController, _chainLinkPrefab, _linkContainer, (_chainFlowEmitterPrefab, Optional),
         _chainFlowAngleOffsetDegrees, (_chainTipVfxPrefab, Optional),
         (_chainConnectBurstVfxPrefab, Optional), _chainConnectBurstWaveDelaySeconds,
         _chainConnectPopScaleUpMultiplier, _chainConnectPopScaleUpDuration,
         _chainConnectPopScaleDownDuration)

}  // namespace ombrik
