/*
 * Fills a panel with the icon, name and description of a skill, and lets a button open and close
 * such a panel. Toggle keeps _active and the visibility of the view in step, and each opening
 * builds an empty popup whose closing toggles back.
 */
#include "battlefield/stats/SkillView.h"

#include "common/localization/Localization.h"
#include "framework/popups/Popup.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Describe.h"
#include "platform/draw/TextLabel.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(SkillView, _icon, (_name, Optional), (_description, Optional))
DESCRIBE(SkillViewToggle, _view, _button)

void SkillView::Initialize(const SkillDescription& description) {
    _icon->SetSprite(description.Icon);
    _icon->Owner()->SetActive(bool(description.Icon));
    // Name and description are optional, so a smaller layout can leave them out. Skills that are
    // neither active nor passive get no suffix.
    if (_name) {
        const auto kind = [](const char* key) { return " (" + Localization::GetTranslation(key) + ")"; };
        _name->SetText(description.Name() +
                       (description.DescriptionType == DescriptionType::Active    ? kind("l_active")
                        : description.DescriptionType == DescriptionType::Passive ? kind("l_passive")
                                                                                  : ""));
    }
    if (_description) _description->SetText(description.Description());
}

Ref<RectTransform> SkillView::Root() const { return Owner()->GetComponent<RectTransform>(); }

void SkillViewToggle::OnCreated() {
    _button->Clicked.Add(this, &SkillViewToggle::Toggle);
    // Matches the initial _active, so that the first tap opens the view.
    _view->Owner()->SetActive(false);
}

void SkillViewToggle::Initialize(const SkillDescription& description) {
    _button->Owner()->GetComponent<Image>()->SetSprite(description.Icon);
    _view->Initialize(description);
}

void SkillViewToggle::Toggle() {
    _active = !_active;
    _view->Owner()->SetActive(_active);
    if (!_active) return;
    Popup::New<EmptyPopup>()
        .SetBackdrop(BackdropUsage::TriggerEvent)
        .OnClose([toggle = Ref(this)](EmptyPopup&) {
            // If the view was closed already, another Toggle would open it again together with a
            // new popup.
            if (toggle && toggle->_active) toggle->Toggle();
        })
        .Build();
}

}  // namespace ombrik
