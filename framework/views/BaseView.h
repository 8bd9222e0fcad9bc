#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "framework/localization/TokenHandler.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class BaseOverlay;
class Button;
class CanvasGroup;

// What a view shows: each kind that needs data has a record of its own.
class IViewData {
public:
    virtual ~IViewData() = default;
};

class IBlockable {
public:
    virtual ~IBlockable() = default;
    // Takes no input until every token is taken back. Both return whether something changed.
    virtual bool Block(const std::string& token) = 0;
    virtual bool Unblock(const std::string& token) = 0;
};

// Base of the views that the UIService creates: pop-ups that lie over everything, also over the start-up and
// the change of scenes. The game's own screens and popups are Screen and Popup.
//
// A view with an animation of its own overrides Show and Hide, and calls the second callback at its end.
class BaseView : public Component, public IInitializable, public IBlockable {
    DESCRIBED_CLASS(BaseView, Component)

public:
    using Action = std::function<void()>;

    std::string Name() const override { return GetType().Name(); }
    int Id() const;  // by which the UIService knows it

    virtual void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
                      const Action& onShowCompleted = {});
    virtual void Hide(const Action& onHideStarted = {}, const Action& onHideCompleted = {});
    virtual void Refresh(std::shared_ptr<IViewData> data, const Action& onRefreshCompleted = {});
    bool IsVisible() const { return _isVisible; }

    bool Block(const std::string& token) override;
    bool Unblock(const std::string& token) override;

    // Null when there is none; an InvalidCastError when it is of another kind.
    template <class T>
    std::shared_ptr<T> GetViewDataImplementation() const {
        const auto data = std::dynamic_pointer_cast<T>(_viewData);
        if (_viewData && !data) throw InvalidCastError(Name() + " was given data of another kind.");
        return data;
    }
    // The one of exactly that class, or null.
    template <class T>
    Ref<T> GetChildOverlay() const {
        return FindChildOverlay(T::StaticType()).template As<T>();
    }

    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;  // runs after all child overlays have been initialised

    void OnCreated() override;

protected:
    std::shared_ptr<IViewData> _viewData;
    bool _isVisible = false;

private:
    Ref<BaseView> FindChildOverlay(const Type& type) const;
    void UpdateInput();

    std::vector<Ref<BaseOverlay>> _childOverlays;
    Ref<CanvasGroup> _canvasGroup;  // of its object; may be missing
    TokenHandler _tokenHandler{""};
    bool _isInitialized = false;
};

class BaseScreen : public BaseView {
    DESCRIBED_CLASS(BaseScreen, BaseView)
};

// A view that is part of another one.
class BaseOverlay : public BaseView {
    DESCRIBED_CLASS(BaseOverlay, BaseView)
};

// Closes itself with its back button, if it has one.
class BasePopUp : public BaseView {
    DESCRIBED_CLASS(BasePopUp, BaseView)

public:
    virtual void OnBackButtonClicked();

    void OnCreated() override;

private:
    Ref<Button> _backButton;
};

}  // namespace ombrik
