#pragma once

#include <vector>

#include "common/names/ItemNames.h"
#include "items/flight/FlyingCurrencyService.h"

namespace ombrik {

// A tab of the lobby to which those items fly that are found on its page. It pulses when one arrives.
class TabElementAttractorBase : public Component, public IAttractorHolder {
    DESCRIBED_CLASS(TabElementAttractorBase, Component)

public:
    Ref<ParticleAttractor> GetAttractor() const override { return _attractor; }
    void PrepareBurst() override {}
    void OnBurstStarted(std::function<float()>) override {}
    void OnBurstEnded() override {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFirstFrame() override;

protected:
    virtual std::vector<ItemNames> GetTargetedItems() const { return {}; }

private:
    void Pulse();

    Ref<ParticleAttractor> _attractor;
    Ref<SceneObject> _container;
    Vec3 _initialScale;
};

class BossTicketAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(BossTicketAttractor, TabElementAttractorBase)
    std::vector<ItemNames> GetTargetedItems() const override { return {ItemNames::BossModeTicket}; }
};

class DeckAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(DeckAttractor, TabElementAttractorBase)
    std::vector<ItemNames> GetTargetedItems() const override;
};

class SummonAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(SummonAttractor, TabElementAttractorBase)
    std::vector<ItemNames> GetTargetedItems() const override;
};

}  // namespace ombrik
