#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "framework/views/BaseView.h"
#include "platform/core/TypeName.h"

namespace ombrik {

// Shows views over the rest of the game: makes them from the template that is named after their class, in
// assets/Views/PopUps and assets/Views/Overlays, and destroys them when they have hidden themselves. Every
// call of Show makes a new one.
//
//     const auto card = co_await GetUIService()->ShowPopUp<CardPopUp>(data);
//     GetUIService()->HidePopUp(card->Id());
//
// Screens, below assets/Views/Screens, are made once, at the start, and one of them shows at a time.
//
// What goes wrong is logged; the caller gets null.
class UIService : public Component, public IService, public ISceneAwareService {
    DESCRIBED_CLASS(UIService, Component)

public:
    using Action = BaseView::Action;
    using Data = std::shared_ptr<IViewData>;

    template <class T>
    Task<Ref<T>> ShowPopUp(Data data = nullptr, Action onShowStarted = {}, Action onShowCompleted = {}) {
        const Ref<BaseView> view = co_await ShowView({"pop up", "Views/PopUps/", _popUpsRoot}, ShortName<T>(),
                                                     data, onShowStarted, onShowCompleted);
        co_return view.As<T>();
    }
    bool IsShown(int instanceId) const { return _shown.contains(instanceId); }
    bool IsEmpty() const;             // no pop-up or overlay shows, and none is about to
    Ref<BaseView> LastShown() const;  // of the pop-ups and overlays that show; null for none
    // Destroys it when it has hidden itself, and then calls `onHideCompleted`.
    void HidePopUp(int instanceId, Action onHideStarted = {}, Action onHideCompleted = {});
    void RefreshPopUp(int instanceId, Data data, Action onRefreshCompleted = {});

    template <class T>
    Task<Ref<T>> ShowOverlay(Data data = nullptr, Action onShowStarted = {}, Action onShowCompleted = {}) {
        const Ref<BaseView> view = co_await ShowView({"overlay", "Views/Overlays/", _overlaysRoot},
                                                     ShortName<T>(), data, onShowStarted, onShowCompleted);
        co_return view.As<T>();
    }
    void HideOverlay(int instanceId, Action onHideStarted = {}, Action onHideCompleted = {}) {
        HidePopUp(instanceId, std::move(onHideStarted), std::move(onHideCompleted));
    }
    void RefreshOverlay(int instanceId, Data data, Action onRefreshCompleted = {}) {
        RefreshPopUp(instanceId, std::move(data), std::move(onRefreshCompleted));
    }

    // Hides the screen that shows now, then shows that one. Nothing happens when it shows already.
    template <class T>
    Ref<T> ShowScreen(Data data = nullptr, Action onShowStarted = {}, Action onShowCompleted = {}) {
        const Ref<BaseScreen> screen = FindScreen(ShortName<T>());
        if (screen) ShowScreen(screen, std::move(data), std::move(onShowStarted), std::move(onShowCompleted));
        return screen.template As<T>();
    }
    template <class T>
    void RefreshScreen(Data data, Action onRefreshCompleted = {}) {
        if (const Ref<T> screen = GetScreen<T>()) screen->Refresh(std::move(data), onRefreshCompleted);
    }
    template <class T>
    Ref<T> GetScreen() const {
        return FindScreen(ShortName<T>()).template As<T>();
    }

    std::string Name() const override { return "UIService"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    // What shows belongs to that scene, except for the cover of its change.
    void OnBeforeSceneUnloaded(const std::string& sceneName) override;

private:
    struct Kind {
        std::string Name;
        std::string Folder;
        Ref<SceneObject> Root;
    };
    Task<Ref<BaseView>> ShowView(Kind kind, std::string_view className, Data data, Action onShowStarted,
                                 Action onShowCompleted);
    Ref<BaseView> FindShown(int instanceId) const;
    void ShowScreen(const Ref<BaseScreen>& screen, Data data, Action onShowStarted, Action onShowCompleted);
    Ref<BaseScreen> FindScreen(std::string_view name) const;

    Ref<SceneObject> _screensRoot;
    Ref<SceneObject> _popUpsRoot;
    Ref<SceneObject> _overlaysRoot;
    std::unordered_map<int, Ref<BaseView>> _shown;  // pop-ups and overlays, by id
    std::unordered_map<std::string, Ref<BaseScreen>> _screens;
    Ref<BaseScreen> _activeScreen;
    int _comingCount = 0;  // requested, but not shown yet
    bool _isInitialized = false;
};

Ref<UIService> GetUIService();

}  // namespace ombrik
