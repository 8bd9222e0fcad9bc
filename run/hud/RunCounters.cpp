// The coins and the health of a run, as the battle's overlay shows them.

#include "platform/data/Describe.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

class RunPurseView : public Component {
    DESCRIBED_CLASS(RunPurseView, Component)

public:
    void OnEnabled() override {
        const auto purse = GameWorldStatsManager::Instance();
        Show(static_cast<float>(purse->Coins()));
        _changes = purse->OnCoinsChanged.Add(this, &RunPurseView::Show);
    }
    void OnDisabled() override { _changes.Disconnect(); }

private:
    void Show(float coins) { _coinsText->SetText(std::to_string(static_cast<int>(coins))); }

    Ref<Text> _coinsText;
    Connection _changes;
};
DESCRIBE(RunPurseView, _coinsText)

class RunHealthView : public Component {
    DESCRIBED_CLASS(RunHealthView, Component)

public:
    void OnEnabled() override {
        const auto stats = GameWorldStatsManager::Instance();
        Show(stats->CurrentHealth());
        _changes = stats->OnHealthChanged.Add(this, &RunHealthView::Show);
    }
    void OnDisabled() override { _changes.Disconnect(); }

private:
    void Show(int health) { _healthText->SetText(std::to_string(health)); }

    Ref<Text> _healthText;
    Connection _changes;
};
DESCRIBE(RunHealthView, _healthText)

}  // namespace ombrik
