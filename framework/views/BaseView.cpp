/*
 * Gives views their default behaviour: showing and hiding happen at once through the alpha of the
 * canvas group, and both callbacks run before the call returns. Whether a view takes input follows
 * from two things, its alpha and its block tokens, so each method that changes one of them calls
 * UpdateInput afterwards.
 */
#include "framework/views/BaseView.h"

#include "framework/views/UIService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(BaseView, _childOverlays)
DESCRIBE(BaseScreen)
DESCRIBE(BaseOverlay)
DESCRIBE(BasePopUp, (_backButton, Optional))

int BaseView::Id() const { return Owner()->InstanceId(); }

void BaseView::OnCreated() {
    _canvasGroup = Owner()->GetComponent<CanvasGroup>();
    _tokenHandler = TokenHandler(Name());
}

void BaseView::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                    const Action& onShowCompleted) {
    _viewData = std::move(data);
    if (_canvasGroup) _canvasGroup->SetAlpha(1);
    // Has to follow the change of alpha, which it reads. A view blocked while hidden stays without
    // input when shown.
    UpdateInput();
    _isVisible = true;
    if (onShowStarted) onShowStarted();
    if (onShowCompleted) onShowCompleted();
}

void BaseView::Hide(const Action& onHideStarted, const Action& onHideCompleted) {
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
    UpdateInput();
    _isVisible = false;
    // By now the view counts as hidden, so a callback that asks IsVisible gets false.
    if (onHideStarted) onHideStarted();
    if (onHideCompleted) onHideCompleted();
}

void BaseView::Refresh(std::shared_ptr<IViewData> data, const Action& onRefreshCompleted) {
    _viewData = std::move(data);
    if (onRefreshCompleted) onRefreshCompleted();
}

bool BaseView::Block(const std::string& token) {
    const bool hasChanged = _tokenHandler.DisableWithToken(token);
    if (hasChanged) UpdateInput();
    return hasChanged;
}

bool BaseView::Unblock(const std::string& token) {
    const bool hasChanged = _tokenHandler.EnableWithToken(token);
    if (hasChanged) UpdateInput();
    return hasChanged;
}

void BaseView::UpdateInput() {
    if (_canvasGroup)
        _canvasGroup->SetBlocksRaycasts(_canvasGroup->Alpha() > 0 && _tokenHandler.IsTokenFree());
}

Ref<BaseView> BaseView::FindChildOverlay(const Type& type) const {
    for (const Ref<BaseOverlay>& overlay : _childOverlays) {
        // Compares the type itself, so an overlay of a derived class doesn't match.
        if (&overlay->GetType() == &type) return overlay;
    }
    return nullptr;
}

Task<> BaseView::InitializeAsync() {
    if (_isInitialized) co_return;
    // Walks a copy, because the list could change while an overlay is awaited, which would
    // invalidate the iterators. The overlays are initialised one after another.
    for (const Ref<BaseOverlay>& overlay : std::vector(_childOverlays)) co_await overlay->InitializeAsync();
    _isInitialized = true;
}

void BasePopUp::OnCreated() {
    // The base finds the canvas group and names the token handler; an override that leaves this
    // call out loses both.
    BaseView::OnCreated();
    if (_backButton) _backButton->Clicked.Add(this, &BasePopUp::OnBackButtonClicked);
}

void BasePopUp::OnBackButtonClicked() { GetUIService()->HidePopUp(Id()); }

}  // namespace ombrik
