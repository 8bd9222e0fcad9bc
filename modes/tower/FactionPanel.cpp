/*
 * Turns a mode's faction modifiers into a row of views, each with the faction's name, icon and
 * bonus text. The panel rebuilds its rows on each refresh that has modifiers, and each row
 * remembers its faction so that a later highlight can find it. A separate component shifts its own
 * object sideways every frame to follow the stage camera.
 */
#include "modes/tower/FactionPanel.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "common/FormatSO.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/FactionService.h"
#include "items/definitions/StatModifier.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(FactionView, _factionName, _factionIcon, (_background, Optional))
DESCRIBE(FactionViewWithStats, _statsText, _statsPercentText, _positiveStatColor, _negativeStatColor,
         _onHighlight)
DESCRIBE(FactionPanel, _container, _factionElementPrefab)
DESCRIBE(BetweenCastles, _middle)

namespace {

std::string BonusText(const FactionStatModifierData& modifier) {
    // Rounds before the cast, which alone would cut 28.99 to 28. An added 0.2 becomes "+20%", an
    // added -0.15 becomes "-15%" with the number's own sign, and a multiplier of 1.5 becomes
    // "X150%".
    const int percent = static_cast<int>(std::nearbyint(static_cast<float>(modifier.Value) * 100));
    switch (modifier.Type) {
        case StatModType::Flat:
        case StatModType::PercentAdd:
            return Format("{0}{1}%", modifier.Value >= 0 ? "+" : "", percent);
        case StatModType::PercentMult:
            return Format("X{0}%", percent);
    }
    throw OutOfRangeError(Format("Type: {0}", static_cast<int>(modifier.Type)));
}

}  // namespace

void FactionView::Refresh(const FactionSO& faction) {
    _factionName->SetText(faction.Name());
    _factionIcon->SetSprite(faction.Icon);
    if (_background) _background->SetColor(faction.Color);
}

void FactionViewWithStats::Refresh(const FactionStatModifierData& modifier) {
    _factionSo = BaseGameContext::Get<FactionService>()->GetFactionSo(modifier.FactionName);
    FactionView::Refresh(*_factionSo);
    _statsText->SetText((*FormatSO::Get())[NameOf(modifier.StatName)].Acronym);
    _statsPercentText->SetText(BonusText(modifier));
    _statsPercentText->SetColor(modifier.Value >= 0 ? _positiveStatColor : _negativeStatColor);
}

void FactionPanel::Refresh(const std::vector<FactionStatModifierData>& modifiers) {
    SetVisible(!modifiers.empty());
    // Rows of an earlier call stay in the hidden panel until a call with modifiers replaces them.
    if (modifiers.empty()) return;
    Discard(_factionUIElements);
    for (const auto& modifier : modifiers) {
        _factionUIElements.push_back(Instantiate(_factionElementPrefab, _container));
        _factionUIElements.back()->Refresh(modifier);
    }
}

void FactionPanel::SetVisible(bool isVisible) { Owner()->SetActive(isVisible); }

void FactionPanel::PlayHighlightAnimation(const Ref<FactionSO>& faction) {
    for (const auto& element : _factionUIElements) {
        if (element->FactionSo() == faction) element->Highlight();
    }
}

// Must be read before the first LateUpdate, which moves the object away from its authored place.
void BetweenCastles::OnCreated() { _leastX = RectTransform::Of(*Owner())->AnchoredX(); }

void BetweenCastles::LateUpdate() {
    const auto stage = CameraManager2D::Instance();
    if (!stage) return;
    // Starts again from the authored place each frame. Otherwise max would compare with the last
    // result and the panel could only drift right: pushed from 100 to 300, it would stay there
    // when the camera asks for 200.
    RectTransform::Of(*Owner())->SetAnchoredX(_leastX);
    Vec3 place = Owner()->Position();
    const Vec3 middle = stage->Owner()->Position() + Vec3{_middle, 0, 0};
    place.X = std::max(place.X, stage->Cam()->WorldToScreen(middle).X);
    Owner()->SetPosition(place);
}

}  // namespace ombrik
