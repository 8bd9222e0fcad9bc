#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Image;

// A row of stars, of which the first ones are shown.
class StarsView : public Component {
    DESCRIBED_CLASS(StarsView, Component)

public:
    void SetLevel(int level);         // from 0, which is one star
    void SetStarsVisible(int level);  // the same, but a negative one hides them all
    void AnimateLevel(int toLevel) {}

private:
    std::vector<Ref<Image>> _stars;
};

}  // namespace ombrik
