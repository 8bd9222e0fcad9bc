#pragma once

#include <string>

#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearPeg;

// Closes pegs without being a piece of the board, and says why. Lessons do.
class IPegCloser {
public:
    virtual ~IPegCloser() = default;
    virtual std::string WhyClosed() const = 0;
};

// What a piece says when it holds a gear or closes a peg: one line in its template, `"PieceText": "l_closedGateHint"`. So
// each kind of piece explains itself, on the card of its gear and to whoever drops another gear there.
class PieceText : public Component {
    DESCRIBED_CLASS(PieceText, Component)

public:
    // All of these are empty if there is nothing to say.
    static std::string WhyHeld(const GearController& gear);  // why it can't be moved
    static std::string WhyClosed(const GearPeg& peg);        // why no gear can come there
    // The same, if no piece of the board does it.
    static std::string WhyHeldForNow(const GearController& gear);
    static std::string WhyClosedForNow(const GearPeg& peg);
    // Why the gear that the player has dropped there goes back. Either may be null.
    static std::string WhyRefused(const GearController& gear, const Ref<GearController>& other,
                                  const Ref<GearPeg>& peg);
    static std::string MissingCoins(int amount);
    static std::string About(const GearPeg& peg);  // what is special about a free place

private:
    static std::string Of(const Ref<Object>& source);

    std::string _key;
};

}  // namespace ombrik
