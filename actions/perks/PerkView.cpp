/*
 * Puts perks on screen: as plain details, as something to click, as a slot with states, and as a
 * grid. The clickable views keep the perk or the slot index along with a callback, and Click hands
 * these back together with the view itself. PerkCollectionView stores no perks: it asks its getter
 * for the current list whenever it needs a size or an element, and the grid fills its cells
 * through GetPerk.
 */
#include "actions/perks/PerkView.h"

#include "actions/perks/Perk.h"
#include "framework/widgets/ScrollGrid.h"
#include "framework/widgets/StarsView.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(PerkView, (_icon, Optional), (_title, Optional), (_description, Optional), (_starsView, Optional))
DESCRIBE(PerkSelectionView, _view, Click)
DESCRIBE(PerkSlotView, _states, Click)
DESCRIBE(PerkCollectionView, _perkViewPrefab, _scrollGrid, _animationSpeed)
DESCRIBE(PerkIcon, _image)

void PerkView::Initialize(const std::shared_ptr<IPerk>& perk) {
    // What was shown before stays on screen in this case.
    if (!perk) return;
    SetIcon(perk->Icon());
    SetTitle(perk->Title());
    SetDescription(perk->Description());
    // Perks of a run begin with level 1, abilities with level 0.
    SetStarsView(perk->Level() - (perk->Settings()->Type() == Types::PERK ? 1 : 0));
}

void PerkView::SetIcon(const Ref<Sprite>& icon) {
    if (_icon) _icon->SetSprite(icon);
}
void PerkView::SetTitle(const std::string& title) {
    if (_title) _title->SetText(title);
}
void PerkView::SetDescription(const std::string& description) {
    if (_description) _description->SetText(description);
}
void PerkView::SetStarsView(int level) {
    if (_starsView) _starsView->SetStarsVisible(level);
}

void PerkSelectionView::Initialize(std::shared_ptr<IPerk> perk, OnClick onClick) {
    _perk = std::move(perk);
    _onClick = std::move(onClick);
    // Uses the member, because the parameter has been moved from.
    _view->Initialize(_perk);
}
void PerkSelectionView::Click() {
    if (_onClick) _onClick(_perk, *this);
}

// Sets up the slot itself. The other overload puts a perk into it and leaves the index and the
// callback alone.
void PerkSlotView::Initialize(int index, OnClick onClick) {
    _slotIndex = index;
    _onClick = std::move(onClick);
}
void PerkSlotView::Initialize(const std::shared_ptr<IPerk>& perk) {
    PerkView::Initialize(perk);
    // Also taken over when it is null: the base class then leaves the pictures as they are, but
    // Perk() gives null from now on.
    _perk = perk;
}
void PerkSlotView::SetState(PerkSlotStates state) {
    const auto found = _states.find(state);
    // A state that content doesn't define leaves the look of the last one.
    if (found == _states.end()) return;
    for (const auto& refresher : found->second.Refreshers) refresher->Refresh();
}
void PerkSlotView::Click() {
    if (_onClick) _onClick(_slotIndex, *this);
}

void PerkCollectionView::Initialize(PerksGetter perksGetter, PerkSelectionView::OnClick onPerkSelected) {
    // A later call is ignored as a whole, its callback included. The other methods need the
    // getter, so this one has to come first.
    if (_perksGetter) return;
    _perksGetter = std::move(perksGetter);
    _scrollGrid->Initialize<PerkSelectionView>(
        static_cast<int>(_perksGetter().size()),
        [this](Ref<SceneObject> parent) { return Instantiate(_perkViewPrefab, parent); },
        [this, onPerkSelected](PerkSelectionView& view, int element) {
            // Looks the perk up at the moment the cell is filled, so the cell follows the list as
            // it is then.
            view.Initialize(GetPerk(element), onPerkSelected);
        });
}

void PerkCollectionView::UpdateCollection() {
    _scrollGrid->SetSize(static_cast<int>(_perksGetter().size()));
    _scrollGrid->Rebuild();
}
void PerkCollectionView::AddPerk(int index) { _scrollGrid->AddElement(index, _animationSpeed, true); }
void PerkCollectionView::RemovePerk(int index) { _scrollGrid->RemoveElement(index, _animationSpeed, true); }
void PerkCollectionView::RemoveAndAdd(int removeIndex, int addIndex) {
    _scrollGrid->RemoveAndAddElement(removeIndex, addIndex, _animationSpeed);
}

std::shared_ptr<IPerk> PerkCollectionView::GetPerk(int element) const {
    const auto perks = _perksGetter();
    if (element >= 0 && element < std::ssize(perks)) return perks[element];
    // The list may have become shorter than the grid believes. The cell then gets null, which
    // PerkView::Initialize ignores.
    Log::Error(Format("Perk index is wrong! perks amount: {0} index: {1}", perks.size(), element));
    return nullptr;
}

void PerkIcon::SetImage(const Ref<Sprite>& sprite) { _image->SetSprite(sprite); }
// The namespace is needed because the method hides the type of the same name inside this class.
Ref<RectTransform> PerkIcon::RectTransform() const { return Owner()->GetComponent<ombrik::RectTransform>(); }

}  // namespace ombrik
