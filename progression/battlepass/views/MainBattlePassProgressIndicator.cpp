#include "progression/battlepass/views/MainBattlePassProgressIndicator.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassService.h"

namespace ombrik {

DESCRIBE(MainBattlePassProgressIndicator, _text, _fill, _positionOffset)

void MainBattlePassProgressIndicator::Initialize(const Ref<ABattlePass>& pass) {
    _battlePass = pass;
    pass->OnProgressChanged.Add(this, &MainBattlePassProgressIndicator::Refresh);
    GetBattlePassService()->OnPhaseChanged.Add(this, &MainBattlePassProgressIndicator::Refresh);
    Refresh();
}

void MainBattlePassProgressIndicator::Refresh() {
    if (!_battlePass) return;
    if (GetBattlePassService()->GetPhase(_battlePass) == BattlePassPhase::Grace)
        return _text->SetText(Localization::GetTranslation("l_battle_pass_season_ended"));
    const auto& tiers = _battlePass->Config().Tiers;
    const int tier = _battlePass->GetTierProgress();
    if (tier + 1 >= std::ssize(tiers))
        return _text->SetText(Localization::GetTranslation("l_battle_pass_progress_max"));
    const int reached = tier < 0 ? 0 : tiers[tier];
    _text->SetText(Format("{0}/{1}", _battlePass->GetProgress() - reached, tiers[tier + 1] - reached));
}

// At the end of the bar, but never on the number of a tier. Sets the anchor instead of the position, because that follows
// the layout.
void MainBattlePassProgressIndicator::LateUpdate() {
    constexpr float room = 0.1f;  // the part of a tier by which it can move between two numbers
    if (!_battlePass) return;
    const auto place = RectTransform::Of(*Owner());
    const auto tiers = static_cast<float>(_battlePass->Config().Tiers.size());
    const auto between = static_cast<float>(_battlePass->GetTierProgress() + 1);
    const float end = std::clamp(_fill->FillAmount() * tiers, between - room, between + room);
    const Vec2 anchor{0.5f, std::clamp(end / std::max(tiers, 1.0f), 0.0f, 1.0f)};
    place->SetAnchors(anchor, anchor);
    place->SetAnchoredPosition(_positionOffset);
}

}  // namespace ombrik
