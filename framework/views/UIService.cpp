/*
 * Loads pop-ups and overlays on request, tracks them by instance id until they have hidden, and
 * switches between screens that are made once at initialization. A pop-up or overlay goes through
 * ShowView, which puts it into _shown; HidePopUp takes it out again when its hiding has ended.
 * Screens live apart in _screens, and _activeScreen is the one shown last. InitializeAsync must
 * have run before a screen can be found.
 */
#include "framework/views/UIService.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/views/TransitionPopUp.h"
#include "platform/content/Assets.h"
#include "platform/core/AtEnd.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(UIService, _screensRoot, _popUpsRoot, _overlaysRoot)

Ref<UIService> GetUIService() { return BaseGameContext::Get<UIService>(); }

Task<> UIService::InitializeAsync() {
    if (_isInitialized) co_return;
    try {
        for (const std::string& path : Assets::List("Views/Screens")) {
            const auto screen = Instantiate(Assets::Load<BaseScreen>(path), _screensRoot);
            co_await screen->InitializeAsync();
            // The key has to equal the short class name, since that is what the templates
            // ShowScreen and GetScreen look up.
            _screens[screen->Name()] = screen;
            Log::Information("Screen found: " + screen->Name());
        }
    } catch (const std::exception& error) {
        Log::Error(std::string("There was an error initializing the UI service: ") + error.what());
    }
    // Reached after an exception too: the screens stored so far stay available, and FindScreen
    // logs a request for any other.
    _isInitialized = true;
}

// Views go without Hide, so their hide callbacks don't run here. Entries whose view is already
// null are dropped as well, and screens aren't touched.
void UIService::OnBeforeSceneUnloaded(const std::string&) {
    std::erase_if(_shown, [](const auto& entry) {
        const Ref<BaseView>& view = entry.second;
        if (view.As<TransitionPopUp>()) return false;
        if (view) Destroy(view->Owner());
        return true;
    });
}

bool UIService::IsEmpty() const {
    // While its template loads, a view isn't in _shown yet; the count covers that gap.
    return _comingCount == 0 && std::ranges::none_of(_shown, [](const auto& entry) {
               return entry.second && entry.second->IsVisible();
           });
}

Ref<BaseView> UIService::LastShown() const {
    Ref<BaseView> last;
    for (const auto& [id, view] : _shown) {
        // The map has no order, so the greatest id decides: of the visible views 12 and 15 it is
        // 15, and 12 if 15 is hidden.
        if (view && view->IsVisible() && (!last || id > last->Id())) last = view;
    }
    return last;
}

// `className` is only a view of the text and is still read after the wait, so its owner must keep
// it alive until the task ends.
Task<Ref<BaseView>> UIService::ShowView(Kind kind, std::string_view className, Data data,
                                        Action onShowStarted, Action onShowCompleted) {
    ++_comingCount;
    // Lowers the count on each way out, be it a view, a null resource or an exception; otherwise
    // IsEmpty would stay false.
    const AtEnd arrived([this] { --_comingCount; });
    // For a class CardPopUp shown as a pop-up this gives "Views/PopUps/CardPopUp".
    const std::string path = kind.Folder + std::string(className);
    try {
        const auto resource = co_await Assets::LoadAsync<SceneObject>(path);
        if (!resource) {
            Log::Error("Resource asset is null: " + path);
            co_return nullptr;
        }
        const Ref<BaseView> view = Instantiate(resource->GetComponent<BaseView>(), kind.Root);
        // Entered before Show, so that a callback that runs within Show can already find the view
        // by its id.
        _shown[view->Id()] = view;
        view->Show(std::move(data), onShowStarted, onShowCompleted);
        co_return view;
    } catch (const std::exception& error) {
        Log::Error(Format("Something went wrong while trying to show {0}: {1}, message: {2}", kind.Name,
                          std::string(className), error.what()));
        co_return nullptr;
    }
}

Ref<BaseView> UIService::FindShown(int instanceId) const {
    const auto found = _shown.find(instanceId);
    if (found != _shown.end()) return found->second;
    Log::Error(Format("Could not find instance with id {0}", instanceId));
    return nullptr;
}

void UIService::HidePopUp(int instanceId, Action onHideStarted, Action onHideCompleted) {
    const Ref<BaseView> view = FindShown(instanceId);
    if (!view) return;
    // The view stays in _shown while it hides, so IsShown is true until then. The caller's
    // callback comes last and finds the id gone. For an unknown id neither callback runs.
    view->Hide(onHideStarted, [this, view, instanceId, onHideCompleted = std::move(onHideCompleted)] {
        if (view) Destroy(view->Owner());
        _shown.erase(instanceId);
        if (onHideCompleted) onHideCompleted();
    });
}

void UIService::RefreshPopUp(int instanceId, Data data, Action onRefreshCompleted) {
    if (const Ref<BaseView> view = FindShown(instanceId)) view->Refresh(std::move(data), onRefreshCompleted);
}

Ref<BaseScreen> UIService::FindScreen(std::string_view name) const {
    const auto found = _screens.find(std::string(name));
    if (found != _screens.end()) return found->second;
    Log::Error("Requested screen not found: " + std::string(name));
    return nullptr;
}

void UIService::ShowScreen(const Ref<BaseScreen>& screen, Data data, Action onShowStarted,
                           Action onShowCompleted) {
    if (screen == _activeScreen) return;
    // Captures copies, because it may run long after this call has returned: when the old screen
    // has hidden. Until then _activeScreen is still the old one.
    const auto show = [this, screen, data, onShowStarted, onShowCompleted] {
        _activeScreen = screen;
        screen->Show(data, onShowStarted, onShowCompleted);
    };
    if (_activeScreen)
        _activeScreen->Hide({}, show);
    else
        show();
}

}  // namespace ombrik
