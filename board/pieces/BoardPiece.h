#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Collider;
class GearController;
class GearPeg;

// What the pieces on pegs and those around gears share.
class BoardPiece {
public:
    // Logs that the texts of its cell don't fit, and removes the piece. The rest of the board stays.
    static void Refuse(Component& piece, const std::vector<std::string>& information,
                       std::string_view message, std::string_view suggestion = {});
    static constexpr std::string_view ExpectedOneValue =
        "Information validation failed: {0} | {1} | {2} | Expected 1 Value!";

    // Reads a single number. For anything else the piece is refused, and the result is empty.
    static std::optional<int> ReadNumber(Component& piece, const std::vector<std::string>& information);
    // Puts the gear with that text id onto the peg, and the piece over it. Without such a gear the piece is
    // refused, and the result is null.
    static Ref<GearController> SpawnHeldGear(Component& piece, const std::string& gearId, GearPeg& peg,
                                             const std::vector<std::string>& information);
    static void AttachTo(const Component& piece, const GearPeg& peg);
    // Keeps the look of a piece as large as its gear.
    static void FollowScale(const Ref<SceneObject>& root, const GearController& gear);
};

// Tells short taps on the colliders of an object and its children from drags and holds.
class TapDetector {
public:
    static constexpr double Longest = 0.5;  // seconds: many people tap slowly

    void Watch(const SceneObject& object);
    bool WasTapped(double longest = Longest);  // in this frame, so ask in every frame
    void SetEnabled(bool enabled);

private:
    bool IsHit() const;

    std::vector<Ref<Collider>> _colliders;
    bool _hasBegun = false;
};

}  // namespace ombrik
