#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/IWave.h"

namespace ombrik {

// Celebrates each won wave for a moment. The last one has the victory.
class WaveFeast : public Component {
    DESCRIBED_CLASS(WaveFeast, Component)

public:
    void OnFirstFrame() override {
        GetNotificationService()->Subscribe(NotificationGameplay::WaveFinished, this,
                                            &WaveFeast::WaveFinished);
    }

private:
    void WaveFinished(NotificationEventData data) {
        const auto progress = GameProgressManager::Instance();
        _feast->SetActive(false);
        _feast->SetActive(data.GetValue<CompletionStatus>("status") == CompletionStatus::SUCCESS &&
                          progress->FightIndex() + 1 < progress->FightCount());
    }

    Ref<SceneObject> _feast;
};
DESCRIBE(WaveFeast, _feast)

}  // namespace ombrik
