#pragma once

#include "actions/perks/PerkView.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AudioSource;
class AudioSourceVariable;
class Perk;

// A perk that is dealt by a little slot machine: a reel of pictures spins, slows down on the perk, and then the card slides
// in, by which it can be chosen.
class PerkRandomWheelView : public Component {
    DESCRIBED_CLASS(PerkRandomWheelView, Component)

public:
    // `pool` has all perks that could have come. `index` counts the reels of one choice, which stop one after another.
    void Initialize(std::shared_ptr<IPerk> selectedPerk, const std::vector<std::shared_ptr<Perk>>& pool,
                    PerkSelectionView::OnClick onClick, int index);
    void PlayAnimation(int index);
    void Play();
    void Restart();
    void Stop(Ref<Sprite> sprite);  // the next picture that comes round becomes this one, and the reel stops
    void ShowCard();
    bool ShowsCard() const;

    void Update() override;

private:
    void Turn(float way);
    void PlayStop(PerkIcon& last);
    Ref<Sprite> RandomSprite() const;

    Ref<PerkSelectionView> _perkSelectionView;
    Ref<SceneObject> _randomPerksParent;  // its pictures show which other perks there are; may be null
    Ref<Image> _selectedPerkImage;        // may be null
    Ref<PerkIcon> _perkIconRandomPrefab;
    Ref<SceneObject> _iconsContainer;
    std::vector<Ref<Sprite>> _randomSprites;
    int _perksCount = 4;    // on the reel
    float _spacing = 0;     // between the pictures
    float _resetPoint = 0;  // a picture this far left of the middle comes back in on the right
    float _speed = 0;       // a second
    float _animationDelay = 0.2f;
    float _stopDuration = 1;
    Ease _stopEase = Ease::OutQuad;
    Ref<RectTransform> _cardContainer;
    float _cardStartPosition = 0;  // relative to where the card rests
    float _cardMoveDelay = 1, _cardMoveDuration = 0.3f;
    Ease _cardMoveEase = Ease::OutBack;
    // Played for each picture that comes round, and when the reel stands still; may be null.
    Ref<AudioSourceVariable> _ticks;
    Ref<AudioSource> _rests;

    std::shared_ptr<IPerk> _selectedPerk;
    std::vector<Ref<PerkIcon>> _icons;
    Ref<Sprite> _lastSprite;
    bool _isTurning = false, _stopFlag = false;
    Tween _stopping;
    float _cardEndPosition = 0;
};

}  // namespace ombrik
