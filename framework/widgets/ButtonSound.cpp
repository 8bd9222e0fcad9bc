#include "framework/widgets/ButtonAnimation.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

// Plays the click of all buttons with a ButtonAnimation. It is a separate object, because many buttons are
// destroyed with their popup as soon as they are tapped.
class ButtonSound : public Component {
    DESCRIBED_CLASS(ButtonSound, Component)

public:
    void OnEnabled() override { EventSystem::Clicking().Add(this, &ButtonSound::Clicked); }
    void OnDisabled() override { EventSystem::Clicking().Remove(this, &ButtonSound::Clicked); }

private:
    void Clicked(const Ref<SceneObject>& target) {
        const auto button = target->GetComponent<Button>();
        if (button && button->IsInteractable() && target->GetComponent<ButtonAnimation>())
            _audioSource->Play();
    }

    Ref<AudioSource> _audioSource;
};
DESCRIBE(ButtonSound, _audioSource)

}  // namespace ombrik
