#pragma once

#include "actions/perks/PerkView.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AudioSource;

// A perk that is dealt by a little slot machine: a reel of pictures spins, slows down on the perk, and then the card slides
// in, by which it can be chosen.
class PerkRandomWheelView : public Component {
    DESCRIBED_CLASS(PerkRandomWheelView, Component)

public:
    // Several reels stop one after another, by their index.
    void Initialize(std::shared_ptr<IPerk> selectedPerk, PerkSelectionView::OnClick onClick, int index);
    void PlayAnimation(int index);
    void Play();
    void Restart();
    void Stop(Ref<Sprite> sprite);  // on that picture, from the next one that comes round
    void ShowCard();

    void Update() override;

private:
    void Turn(float way);
    void PlayStop(PerkIcon& last);
    Ref<Sprite> RandomSprite() const;

    Ref<PerkSelectionView> _perkSelectionView;
    Ref<SceneObject> _randomPerksParent;  // its pictures show what else there is; may be null
    Ref<Image> _selectedPerkImage;        // may be null
    Ref<PerkIcon> _perkIconRandomPrefab;
    Ref<SceneObject> _iconsContainer;
    std::vector<Ref<Sprite>> _randomSprites;
    int _perksCount = 4;    // on the reel
    float _spacing = 0;     // between them
    float _resetPoint = 0;  // so far left of the middle one leaves, and comes round on the right
    float _speed = 0;       // a second
    float _animationDelay = 0.2f;
    float _stopDuration = 1;
    Ease _stopEase = Ease::OutQuad;
    Ref<RectTransform> _cardContainer;
    float _cardStartPosition = 0;  // from where it rests
    float _cardMoveDelay = 1, _cardMoveDuration = 0.3f;
    Ease _cardMoveEase = Ease::OutBack;
    Ref<AudioSource> _ticks,
        _rests;  // for each picture that comes round, and when the reel stands still; may be null

    std::shared_ptr<IPerk> _selectedPerk;
    std::vector<Ref<PerkIcon>> _icons;
    Ref<Sprite> _lastSprite;
    bool _isTurning = false, _stopFlag = false;
    Tween _stopping;
    float _cardEndPosition = 0;
};

}  // namespace ombrik
