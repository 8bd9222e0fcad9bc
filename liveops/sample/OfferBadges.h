/*
 * Declares the badge UI in three layers: a loader refers to a manager, the manager keeps a list of
 * badges, and a badge shares ownership of one feature. The manager's Init takes the templates and
 * the features together, while a badge's Init takes a single feature. Loader and manager both
 * offer calls that show or hide the whole set.
 */
#pragma once

#include <memory>
#include <vector>

#include "liveops/offers/IFeature.h"
#include "platform/scene/Component.h"

namespace ombrik {
class Button;
class Image;
class Text;
}  // namespace ombrik

namespace ombrik::Tesker {

class Countdown;

// A small picture of an offer; a tap opens the offer.
class OfferBadgeUI : public Component {
    DESCRIBED_CLASS(OfferBadgeUI, Component)

public:
    void Init(const std::shared_ptr<IFeature>& feature);
    // Returns a reference to the member, which starts out null. A caller that needs the feature
    // for longer than the badge lives has to copy the pointer.
    const std::shared_ptr<IFeature>& Feature() const { return _feature; }
    void ShowBadge();
    void Hide();

    void OnEnabled() override;
    void Update() override;

private:
    void OnStatusChanged(const std::string& status);

    Ref<Button> _button;
    Ref<Image> _badgeImage;
    Ref<Countdown> _countdown;
    Ref<Text> _offerNameText;
    std::shared_ptr<IFeature> _feature;
    ScopedConnection _statuses;
};

// All badges of the package.
class OfferBadgesManagerUI : public Component {
    DESCRIBED_CLASS(OfferBadgesManagerUI, Component)

public:
    void Init(const std::vector<Ref<SceneObject>>& templates,
              const std::vector<std::shared_ptr<IFeature>>& features);
    void ShowAllBadges();
    void HideAllBadges();

    void OnEnabled() override;

private:
    Ref<SceneObject> _badgesContainer;
    std::vector<Ref<OfferBadgeUI>> _offerBadges;
};

// Creates the badges anew at each start of the package.
class BadgeLoader : public Component {
    DESCRIBED_CLASS(BadgeLoader, Component)

public:
    void Reload();
    void ShowAllBadges();
    void HideAllBadges();

    void OnCreated() override;

private:
    Ref<SceneObject> _canvasTR;
    Ref<OfferBadgesManagerUI> _offerBadgesManagerUI;
    ScopedConnection _initialized;
};

}  // namespace ombrik::Tesker
