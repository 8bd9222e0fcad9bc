#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class Image;
class Text;

// Shows the progress towards the next tier, at the end of the pass's bar. Its parent must be as
// high as the bar.
class MainBattlePassProgressIndicator : public Component {
    DESCRIBED_CLASS(MainBattlePassProgressIndicator, Component)

public:
    void Initialize(const Ref<ABattlePass>& pass);

    void LateUpdate() override;

private:
    void Refresh();

    Ref<Text> _text;
    Ref<Image> _fill;
    Vec2 _positionOffset{0, 0};
    Ref<ABattlePass> _battlePass;
};

}  // namespace ombrik
