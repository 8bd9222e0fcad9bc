#include "playtest/Errands.h"

#include <fmt/format.h>

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/skilltree/SkillButtonController.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/gears/GearService.h"
#include "platform/draw/Display.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/Button.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/ScrollRect.h"
#include "playtest/LessonSight.h"
#include "playtest/Possessions.h"
#include "progression/battlepass/views/BattlePassTrackView.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/DailyChestSlotView.h"
#include "progression/chests/DailyChestView.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/views/MilestoneSlotView.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestScreen.h"

namespace ombrik {

namespace {

using Control = Ref<SceneObject>;
using Find = std::function<Control()>;

bool CanBePressed(const SceneObject& object) {
    const auto access = object.GetComponent<AccessControlButton>();
    const auto button = object.GetComponent<Button>();
    const auto price = object.GetComponent<PurchaseButton>();
    return object.IsActiveInHierarchy() && (!access || access->HasAccess()) &&
           (!button || button->IsInteractable()) && (!price || price->IsPurchasable());
}

Control FindBelow(const SceneObject& root, std::string_view name) {
    for (const auto& child : root.Children()) {
        if (!child->IsActive()) continue;
        if (child->Name() == name && CanBePressed(*child)) return child.get();
        if (const Control found = FindBelow(*child, name)) return found;
    }
    return nullptr;
}

// In the window that is open, or on the page.
Find Named(const char* name) {
    return [name]() -> Control {
        if (const Control popup = Player::TopPopup()) return FindBelow(*popup, name);
        const auto menu = GetOpenMainMenu();
        return menu ? FindBelow(*menu->Owner(), name) : nullptr;
    };
}

// The first component of that kind for which something holds.
template <class T>
Find Any(std::function<bool(const T&)> isWanted, std::function<Control(const T&)> button = {}) {
    return [=]() -> Control {
        for (const auto& each : Scenes::FindAll<T>()) {
            if (isWanted(*each)) return button ? button(*each) : each->Owner();
        }
        return nullptr;
    };
}

Ref<QuestScreen> QuestPage(QuestGroupType type) {
    const auto page = Scenes::FindFirst<QuestScreen>();
    return page && page->QuestType == type ? page : nullptr;
}
Find QuestPay(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        const auto quests = page ? page->GetClaimableQuests() : std::vector<Ref<QuestItem>>();
        return quests.empty() ? nullptr : quests.front()->ClaimObject();
    };
}
Find Milestone(QuestGroupType type) {
    return [type]() -> Control {
        const auto page = QuestPage(type);
        if (!page) return nullptr;
        for (const auto& slot : page->Owner()->GetComponentsInChildren<MilestoneSlotView>())
            if (slot->State() == MilestoneSlotState::Claimable) return slot->Owner()->FindBelow("Gift");
        return nullptr;
    };
}
// Only on the other page.
Find TabOf(QuestGroupType type) {
    return [type] { return QuestPage(type) ? nullptr : Named("ChangeTabButton")(); };
}

const Find openChest = Any<DailyChestPopup>([](const auto&) { return true; },
                                            [](const auto& popup) { return popup.OpenButton()->Owner(); });
const Find gift = Any<CurrencyFreebieController>(
    [](const auto& freebie) {
        return freebie.IsClaimable() && !freebie.Owner()->template GetComponent<RandomFreebieController>();
    },
    [](const auto& freebie) { return freebie.Claim()->Owner(); });
const Find skill = Any<SkillButtonController>([](const auto& node) {
    return node.ButtonStatus() == SkillButtonController::Status::Current && node.CanAfford();
});

Control ChestOfTheDay() {
    const auto service = GetDailyChestService();
    if (!service->IsUiEnabled() || service->GetFirstChest() < 0) return nullptr;
    const auto home = Scenes::FindFirst<DailyChestView>();
    return home ? home->SlotViews().at(static_cast<std::size_t>(service->GetFirstChest()))->Owner() : nullptr;
}

int QuestExperience() {
    int experience = 0;
    for (const auto& track : GetActivityService()->GetTracks()) experience += track->CurrentXP();
    return experience;
}

}  // namespace

const std::vector<Errands::Errand>& Errands::All() {
    using enum QuestGroupType;
    static const std::vector<Errand> all{
        {"pay of a quest of the day", {Named("Quests"), TabOf(Daily), QuestPay(Daily)}, 24},
        {"pay of a quest of the week", {Named("Quests"), TabOf(Weekly), QuestPay(Weekly)}, 7 * 24},
        {"gift of the daily track", {Named("Quests"), TabOf(Daily), Milestone(Daily)}, 24},
        {"gift of the weekly track", {Named("Quests"), TabOf(Weekly), Milestone(Weekly)}, 7 * 24},
        {"chest of the day", {ChestOfTheDay, openChest}, 24},
        {"free gift", {Named("ShopTab"), gift}, 24},
        {"summon", {Named("SummonTab"), Named("SummonX1Button")}},
        {"skill", {Named("SkillsTab"), skill}},
    };
    return all;
}

void Errands::Run(const std::function<void(const Errand&)>& isDone) {
    constexpr int most = 12;  // of the same in one visit
    Settle();
    for (const Errand& errand : All()) {
        for (int i = 0; i < most && IsHome() && Try(errand); ++i) isDone(errand);
    }
    if (IsHome()) GoHome();
}

bool Errands::Try(const Errand& errand) {
    GoHome();
    if (!Player::IsAtHome()) return false;  // a lesson has led him into a run
    const Possessions before = Possessions::Now();
    const int experience = QuestExperience();
    Control window;  // in which he presses last
    for (const auto& find : errand.Way) {
        window = Player::TopPopup();
        const Control control = find();
        if (!control && &find == &errand.Way.back()) {
            if (window) Leave(window);
            return false;
        }
        if (control && !Press(control)) return false;
    }
    if (window) Leave(window);
    Settle();
    if (Possessions::Now() == before && QuestExperience() == experience && !LessonSight::Now().Lesson)
        throw Error(fmt::format("{}: a press brings nothing.", errand.Name));
    return true;
}

bool Errands::IsHome() {
    const auto phase = GameStateManager::Instance();
    return phase && phase->CurrentGameState() == GameState::Pregame && GetOpenMainMenu();
}

void Errands::Settle() {
    if (!IsHome()) return;
    do _player.ComeHome();
    while (!PopupSystem::Current()->IsEmpty());
}

void Errands::GoHome() {
    Settle();
    for (int i = 0; i < 3 && IsHome() && !Player::IsAtHome(); ++i) _player.GoHome();
    Settle();
}

// Unless something lies over it.
void Errands::Leave(const Control& window) {
    const auto wayOut = window->GetComponentInChildren<BackKey>();
    if (!wayOut || Player::TopPopup() != window || LessonSight::Now().Lesson) return;
    _hand.Tap(*wayOut->Owner());
    _hand.Wait(1);
}

// False when a lesson has begun meanwhile: that goes first.
bool Errands::Press(const Control& control) {
    _game.Witness.HavePatience();
    if (LessonSight::Now().Lesson) return false;
    if (!BringIntoSight(control)) {
        if (LessonSight::Now().Lesson) return false;
        const Vec2 middle = ElementFrame::Of(*control).Area.Size() * 0.5f;
        const auto hits = EventSystem::RaycastAll(ElementFrame::ToScreen(*control).Apply(middle));
        throw Error(fmt::format("{} can't be tapped: {} lies there.", control->Name(),
                                hits.empty() ? "nothing" : hits.front()->Name()));
    }
    _hand.Tap(*control);
    _hand.Wait(1.5);
    return true;
}

// Lists are moved until it lies under the finger.
bool Errands::BringIntoSight(const Control& control) {
    constexpr int patience = 25;
    for (int i = 0; i < patience; ++i) {
        const Vec2 middle =
            ElementFrame::ToScreen(*control).Apply(ElementFrame::Of(*control).Area.Size() * 0.5f);
        const auto hits = EventSystem::RaycastAll(middle);
        if (!hits.empty() && hits.front()->IsBelow(*control)) return true;
        const auto list = control->GetComponentInParent<ScrollRect>();
        if (!list) {
            _hand.Wait(0.5);  // something may still be on its way
            continue;
        }
        const SceneObject& window = *list->Viewport()->Owner();
        const Vec2 size = ElementFrame::Of(window).Area.Size();
        const auto place = [&](float part) {
            return ElementFrame::ToScreen(window).Apply({size.X * 0.5f, size.Y * part});
        };
        const Vec2 centre = place(0.5f);
        const bool isBelow = middle.Y < centre.Y;
        const float step = std::min(std::abs(middle.Y - centre.Y), place(0.8f).Y - place(0.2f).Y);
        const Vec2 from = place(isBelow ? 0.2f : 0.8f);
        _hand.Swipe(from, from + Vec2{0, isBelow ? step : -step});
        while (std::abs(list->Velocity().Y) > 1) _hand.Wait(0.1);
    }
    return false;
}

}  // namespace ombrik
