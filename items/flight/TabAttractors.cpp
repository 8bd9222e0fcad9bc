#include "items/flight/TabAttractors.h"

#include "common/names/ItemNamesHelper.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TabElementAttractorBase, _attractor, _container)
DESCRIBE(BossTicketAttractor)
DESCRIBE(DeckAttractor)
DESCRIBE(SummonAttractor)

void TabElementAttractorBase::OnEnabled() {
    const auto flight = FlyingCurrencyService::Instance();
    if (!flight) return;
    for (const ItemNames item : GetTargetedItems()) flight->RegisterAttractor(this, item);
}

void TabElementAttractorBase::OnDisabled() {
    const auto flight = FlyingCurrencyService::Instance();
    if (!flight) return;
    for (const ItemNames item : GetTargetedItems()) flight->UnregisterAttractor(this, item);
}

void TabElementAttractorBase::OnFirstFrame() {
    _initialScale = _container->LocalScale();
    _attractor->ParticleArrived.Add(this, &TabElementAttractorBase::Pulse);
}

void TabElementAttractorBase::Pulse() {
    Tween::KillAll(_container);
    _container->SetLocalScale(_initialScale);
    TweenSequence()
        .Append(Tween::Scale(_container, _initialScale * 1.25f, 0.1f))
        .Append(Tween::Scale(_container, _initialScale, 0.1f).SetEase(Ease::InQuad))
        .BindTo(this);
}

std::vector<ItemNames> DeckAttractor::GetTargetedItems() const {
    std::vector<ItemNames> items(ItemNamesHelper::GetGearList().begin(),
                                 ItemNamesHelper::GetGearList().end());
    items.push_back(ItemNames::RankToken);
    return items;
}

std::vector<ItemNames> SummonAttractor::GetTargetedItems() const {
    return {ItemNamesHelper::SummonTokenList.begin(), ItemNamesHelper::SummonTokenList.end()};
}

}  // namespace ombrik
