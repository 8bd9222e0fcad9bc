/*
 * Chooses the virtual camera for each phase of the game and relates the picture to the
 * battlefield. OnFirstFrame applies the current state and then follows its changes. Queries about
 * the edges go through RefreshBounds, which measures anew only after a change of height or aspect,
 * and add this object's position to the stored offsets. SpreadLanes works out how far the ground
 * may be stretched so that feet and tall units stay in the picture.
 */
#include "battlefield/stage/CameraManager2D.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/VirtualCamera.h"

namespace ombrik {

DESCRIBE(CameraManager2D, _cam, (_storeCamera, Optional), _combatCamera, (_pregameCamera, Optional), _xBuffer)

namespace {

// The tolerance grows with the numbers, about a millionth of the larger one; the tiny second limit
// matters only next to zero.
bool IsClose(float a, float b) {
    return std::abs(a - b) <= std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-37f);
}
void Enable(const Ref<VirtualCamera>& view, bool isOn) {
    if (view) view->SetEnabled(isOn);
}

}  // namespace

void CameraManager2D::OnFirstFrame() {
    const auto state = GameStateManager::Instance();
    // The event reports only later changes, so the present state is applied by hand.
    StateChanged(state->CurrentGameState());
    state->OnStateChanged.Add(this, &CameraManager2D::StateChanged);
}

void CameraManager2D::StateChanged(GameState state) {
    switch (state) {
        case GameState::Pregame:
        case GameState::PregameLoading:
            // Leaves the other two cameras as they are; they are switched off by the states that
            // need it.
            Enable(_pregameCamera, true);
            break;
        case GameState::Store:
            Enable(_storeCamera, true);
            Enable(_combatCamera, false);
            Enable(_pregameCamera, false);
            break;
        default:
            EnableCombatCamera();
    }
}

void CameraManager2D::EnableCombatCamera() {
    Enable(_combatCamera, true);
    Enable(_storeCamera, false);
    Enable(_pregameCamera, false);
}

void CameraManager2D::RefreshBounds() const {
    const Rect field = Field();
    const float aspect = _cam->Aspect();
    // Both stored values start at -1, which no real height or aspect comes near, so the first call
    // measures.
    if (IsClose(field.Height, _cachedHeight) && IsClose(aspect, _cachedAspect)) return;
    const float x = Owner()->Position().X;
    // With this object at x = 10 and a field from 2 to 18, the offsets are -8 and 8.
    _cachedLeftBound = field.X - x;
    _cachedRightBound = field.X + field.Width - x;
    _cachedHeight = field.Height;
    _cachedAspect = aspect;
}

float CameraManager2D::GetLeftBound(bool includeBuffer) const {
    RefreshBounds();
    return Owner()->Position().X + _cachedLeftBound + (includeBuffer ? _xBuffer : 0);
}

float CameraManager2D::GetRightBound(bool includeBuffer) const {
    RefreshBounds();
    return Owner()->Position().X + _cachedRightBound - (includeBuffer ? _xBuffer : 0);
}

// A positive additionalX narrows the field on both sides, a negative one widens it; the edges
// themselves are inside.
bool CameraManager2D::IsInBounds(Vec3 position, float additionalX) const {
    RefreshBounds();
    const float x = Owner()->Position().X;
    return position.X >= x + _cachedLeftBound + additionalX &&
           position.X <= x + _cachedRightBound - additionalX;
}

Vec3 CameraManager2D::ConvertFrom3DWorldspace(Vec3 point) const {
    const Vec3 place = Camera::Main()->WorldToViewport(point);
    const Rect field = Field();
    // The viewport's y is a share of the picture, so 0.25 ends up a quarter of the way up the
    // field.
    return {point.X, field.Y + place.Y * field.Height, place.Z + _cam->Owner()->Position().Z};
}

void CameraManager2D::SpreadLanes(float fight, float shop) const {
    constexpr float belowFeet = 1, farthest = 3;
    constexpr float leastBelowFeet = 0.25f, highest = 1.6f;  // low pictures have less ground than the fight
    constexpr float highestInShop = 3.2f;                    // nobody fights there
    // Low pictures would also cut off the heads of giants who stand far behind, so there the ground comes down.
    constexpr float giant = 3.3f, nearest = 1.7f;
    const Vec2 lanes = TroopHelper::GetCharacterManager(true)->YSpawnRange();
    const Rect seen = _cam->Bounds();
    // `room` is the ground below the lowest lane after one unit for the feet; `cut` is how far a
    // giant in the highest lane would stick out at the top.
    const float room = lanes.X - belowFeet - seen.Y, cut = lanes.Y + giant - seen.Max().Y;
    const float missing = std::min(room + belowFeet - leastBelowFeet, 0.0f);
    // Spare ground is used up to 3 units. Otherwise the value is negative once less than 0.25 is
    // left below the lane: lanes from -2 and a lower edge of -2 give a room of -1 and a front of
    // -0.25. For a room from -0.75 to 0 it is 0.
    const float front = room > 0 ? std::min(room, farthest) : std::max(missing, -highest);
    const float frontInShop = std::max(missing, -highestInShop);
    _cam->SpreadGround(lanes, front * fight + frontInShop * shop, std::clamp(cut, 0.0f, nearest) * fight);
}

Rect CameraManager2D::Field() const { return _field ? *_field : _cam->Bounds(); }

}  // namespace ombrik
