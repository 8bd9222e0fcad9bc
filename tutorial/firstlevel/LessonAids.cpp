/*
 * Tools for the guided lessons, and two steps for the instruction text. The dialogue and the
 * reroll lesson are routines that a step awaits. They keep their locks in local objects, whose
 * destructors release them even if the routine is aborted. OnceStateIs works the other way round:
 * it returns at once and leaves a callback behind, which removes itself when its action is done.
 */
#include "tutorial/firstlevel/LessonAids.h"

#include "battlefield/stage/GameStateManager.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/Dialog.h"
#include "platform/core/AtEnd.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "run/hud/CoinDisplayController.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialText.h"
#include "tutorial/firstlevel/LessonShop.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialInstructionText.h"

namespace ombrik::FTUE {

BoardInputBlock::BoardInputBlock(std::string token) : _token(std::move(token)) {
    // Uses the member, because the parameter has been moved from. The destructor must unblock with
    // the same token.
    BaseGameContext::BlockInputOnGrid(_token);
}
BoardInputBlock::~BoardInputBlock() { BaseGameContext::UnblockInputOnGrid(_token); }

void OnceStateIs(const Ref<TutorialSystem>& system, std::function<bool(GameState)> action) {
    // The callback has to disconnect itself, but its connection exists only after Add has
    // returned. The shared pointer is captured first and filled afterwards.
    const auto connection = std::make_shared<Connection>();
    *connection = GameStateManager::Instance()->OnStateChanged.Add(system.Get(), [=](GameState state) {
        if (action(state)) connection->Disconnect();
    });
}

Ref<SceneObject> ActiveFightButton() {
    const auto shop = PurchaseShopController::OpenShop();
    const auto button = shop ? shop->ActiveFightButton() : nullptr;
    return button ? button->Owner() : nullptr;
}

void ShowCoins(bool isShown) {
    if (const auto coins = CoinDisplayController::Active()) coins->SetForcedHidden(!isShown);
}

Routine TutorialConfirmDialogue::ShowAndWaitForConfirm(Ref<TutorialSystem> system, ItemNames speaker,
                                                       std::string key, std::string buttonKey) {
    // Lives in the routine's frame, so the board stays blocked during the wait below and is freed
    // however the routine ends.
    const BoardInputBlock block("TutorialConfirmDialogue");
    const auto dialog = system->UI()->Dialog();
    const auto isConfirmed = std::make_shared<bool>();
    // Connected before the dialog appears, so that no click is missed.
    const ScopedConnection click = dialog->Clicked.Add([isConfirmed] { *isConfirmed = true; });
    system->UI()->Say(speaker, Localization::GetTranslation(key),
                      {.Side = DialogSide::Left,
                       .HeightPercentage = 0.125f,
                       .Button = ButtonOption{buttonKey},
                       .IsScreenBackgroundVisible = true});
    co_await wait::Until([isConfirmed] { return *isConfirmed; });
    dialog->Close();
}

// Needs an open shop with a reroll button. Both callers test for them before they start it.
Routine TutorialRerollLesson::Run(Ref<TutorialSystem> system, TutorialFingerHint hint) {
    const auto shop = PurchaseShopController::OpenShop();
    TutorialBoardLock board;
    // Declared after shop and board, which it refers to, so it runs before they are destroyed.
    const AtEnd release([&] {  // also when the lesson is aborted
        board.ReleaseAll();
        if (shop) shop->SetFightButtonVisible(true);
    });
    board.LockAll();
    system->UI()->ToggleInteractionBlocker(true);
    shop->SetFightButtonVisible(false);
    // An earlier step may have locked the button, and it is the only one left to the player here.
    LessonShop::UnlockReroll();
    shop->SetOffersVisible(true);
    co_await PointAndWait(system, shop->RerollButton()->Owner()->GetComponent<Button>(), hint.Look());
    system->UI()->ToggleInteractionBlocker(false);
}

// The text above the board

class ShowInstructionStep : public ATutorialStep {
    DESCRIBED_CLASS(ShowInstructionStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        co_await wait::Until([] { return PurchaseShopController::IsStoreFullyOpen(); });
        // Execute ends with the text still showing. It stays until CleanUp or a
        // HideInstructionStep hides it.
        system->UI()->Instruction()->Show(TutorialText::Resolve(_textType, _text));
    }
    void CleanUp(TutorialSystem& system) override { system.UI()->Instruction()->Hide(); }

private:
    std::string _text;
    TextType _textType = TextType::Localized;
};
DESCRIBE(ShowInstructionStep, _text, _textType)

class HideInstructionStep : public ATutorialStep {
    DESCRIBED_CLASS(HideInstructionStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        system->UI()->Instruction()->Hide();
        // Makes this function a coroutine, although it waits for nothing.
        co_return;
    }
};
DESCRIBE(HideInstructionStep)

}  // namespace ombrik::FTUE
