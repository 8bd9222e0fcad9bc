/*
 * Shows either the login buttons or the logged-in part of the settings, depending on the session,
 * and redraws when that state changes. Logging in goes straight to the session manager, or through
 * a popup if an email address is needed. Logging out and deleting the account both pass through
 * AskBefore; before the former, the address is fetched and the question names what becomes of the
 * current run. Tasks and popups can outlast this component, so what runs later either checks a
 * reference to it or is static.
 */
#include "lobby/settings/CloudSettingsUI.h"

#include "common/localization/Localization.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "lobby/settings/EmailLoginPopup.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/AtEnd.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/system/Device.h"
#include "platform/ui/Text.h"
#include "run/flow/RunRecorder.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Accounts.h"

namespace ombrik {

namespace {

void TellOfFailedDeletion() {
    // Without a popup system there is nowhere to show the warning; both callers have already
    // logged the error.
    if (!PopupSystem::Current()) return;
    WarningPopup::Tell(Localization::GetTranslation("l_delete_account"),
                       Localization::GetTranslation("l_delete_failed"));
}

// None once a chest of the run has paid: or else it could be had again and again.
int TicketsBack() {
    const ResumeRunSave& run = GetSaveGameService()->ResumeRunSave;
    return run.HasPaid ? 0 : run.Tickets;
}

// The tickets of a run have to be on the server before the player leaves. If he stays after all, the run goes on, and costs
// them again.
Task<> GiveTicketsAndLogOut() {
    // A copy, made before GiveBack, so that TakeAgain gets the run as it was and not as it is
    // after the refund.
    const ResumeRunSave run = GetSaveGameService()->ResumeRunSave;
    const bool isInRun = bool(RunRecorder::Current());
    // GiveBack is called only if there are tickets to return, and its result has to be positive
    // too before anything is taken again.
    const bool comeBack = TicketsBack() > 0 && RunRecorder::GiveBack() > 0;
    co_await NakamaManager::Instance()->LogOut();
    // The player counts as having stayed if the game isn't reloading and there is a recorder now
    // just as there was before. Otherwise the refund stands.
    const bool hasStayed = !NakamaManager::ReloadingGame() && isInRun == bool(RunRecorder::Current());
    if (comeBack && hasStayed) RunRecorder::TakeAgain(run);
}

// Asks the server, since the device doesn't keep the address. Empty if the account has none, or if no answer comes soon.
Task<std::string> EmailOfAccount() {
    constexpr double longestWait = 10;
    // Ends the processing popup on every way out of this function, also after an exception.
    const AtEnd stopWaiting(ProcessingPopup::Show(longestWait));
    const auto account = NakamaManager::Instance()->GetClient().GetAccountAsync();
    const Task<> time = tasks::DelayRealtime(longestWait);
    // Whichever comes first ends the wait: the answer or ten seconds. So the account has to be
    // tested again below, as it may not be done yet.
    co_await tasks::Until([=] { return account.IsDone() || time.IsDone(); });
    try {
        if (account.IsDone() && account.Result()) co_return account.Result()->Email.value_or("");
    } catch (const std::exception& error) {
        // A failed request only costs the address: the caller gets an empty string and asks the
        // question without it.
        Log::Warning(Format("The server doesn't tell the address of the account. {0}", error.what()));
    }
    co_return "";
}

}  // namespace

DESCRIBE(CloudSettingsUI, _idText, _copiedText, _loginRoot, _loggedInRoot, _loginButtons, LogInWith, LogOut,
         DeleteAccount, CopyTeskerID)

void CloudSettingsUI::Init() {
    const auto manager = NakamaManager::Instance();
    const bool isLoggedIn = manager->IsLoggedIn();
    _copiedText->Owner()->SetActive(false);
    _idText->SetText(Format(Localization::GetTranslation("l_user_id"), manager->UserId()));
    _loginRoot->SetActive(!isLoggedIn);
    _loggedInRoot->SetActive(isLoggedIn);
    const auto& supported = manager->GetSupportedPlatformLoginTypes();
    // The index of a button is its ELoginType, so the order in content has to match the enum.
    // Buttons for types that this platform doesn't support are hidden.
    for (std::size_t i = 0; i < _loginButtons.size(); ++i)
        _loginButtons[i]->SetActive(std::ranges::count(supported, static_cast<ELoginType>(i)) > 0);
}

// The account may be deleted on another device while the menu is open.
void CloudSettingsUI::Update() {
    // The active root tells which state was drawn last, so Init runs only when that differs from
    // the session, not in each frame.
    if (_loggedInRoot->IsActive() != NakamaManager::Instance()->IsLoggedIn()) Init();
}

void CloudSettingsUI::LogInWith(const std::string& loginType) {
    OnLoginButtonClicked(EnumFromName<ELoginType>(loginType).value());
}

void CloudSettingsUI::OnLoginButtonClicked(ELoginType loginType) {
    if (NakamaManager::Instance()->IsLoggedIn()) return;
    if (loginType != ELoginType::Email) return LogIn(loginType).Forget();
    // The popup may still be open when this component is gone, so its callbacks hold a reference
    // that they test before use.
    const Ref<CloudSettingsUI> self = this;
    Popup::New<EmailLoginPopup>().OnOpen([self](EmailLoginPopup& popup) {
        if (self) popup.SetEmail(self->_email);
        popup.Confirmed = [self](const std::string& email, const std::string& password) {
            // Set before LogIn starts, and even if this component is gone; in that case no login
            // follows.
            NakamaManager::Instance()->SetEmailCredentials(email, password);
            if (!self) return;
            // Kept so that the next popup starts with this address, for example after a mistyped
            // password.
            self->_email = email;
            self->LogIn(ELoginType::Email).Forget();
        };
    });
}

Task<> CloudSettingsUI::LogIn(ELoginType loginType) {
    const Ref<CloudSettingsUI> self = this;
    // The reference is tested after the wait, since the component may have been destroyed
    // meanwhile. A failed login leaves the display as it is.
    if (co_await NakamaManager::Instance()->LogIn(loginType) && self) Init();
}

void CloudSettingsUI::AskBefore(std::string question, const char* confirmKey, std::function<void()> leave) {
    // Captured by value, because the popup opens after this function may have returned. For
    // `confirmKey` that copies just the pointer, so callers have to pass text that lives on, such
    // as a literal.
    Popup::New<ConfirmationPopup>().OnOpen([=](ConfirmationPopup& popup) {
        const auto confirm = [leave, opened = Ref(&popup)] {
            opened->Close();
            // The session may have ended while the question was open; then there is nothing left
            // to leave.
            if (NakamaManager::Instance()->IsLoggedIn()) leave();
        };
        popup.Init(question, {Localization::GetTranslation(confirmKey), confirm},
                   {Localization::GetTranslation("l_cancel"), {}});
        popup.SetDangerousChoice();
    });
}

void CloudSettingsUI::LogOut() { AskBeforeLogOut().Forget(); }

// Shows the address of the account: if the player has mistyped it, only what he has typed brings him back.
Task<> CloudSettingsUI::AskBeforeLogOut() {
    const std::string email = co_await EmailOfAccount();
    std::string question = email.empty()
                               ? Localization::GetTranslation("l_logout_question")
                               : Format(Localization::GetTranslation("l_logout_question_email"), email);
    // The two additions are independent: a pending run is mentioned even if its chest has paid and
    // no tickets come back.
    if (GetSaveGameService()->ResumeRunSave.HasPendingMatch)
        question += ' ' + Localization::GetTranslation("l_logout_run");
    if (TicketsBack() > 0)
        question += ' ' + Format(Localization::GetTranslation("l_tickets_back"), TicketsBack());
    AskBefore(question, "l_logout", [] { GiveTicketsAndLogOut().Forget(); });
}

void CloudSettingsUI::DeleteAccount() {
    // Both handlers are static, so they can be called after this component is gone.
    AskBefore(Localization::GetTranslation("deleteConfirm"), "l_confirm",
              [] { NakamaManager::Instance()->DeleteAccountAndRestart(OnDeleteError, OnGenericError); });
}

void CloudSettingsUI::OnDeleteError(int statusCode, const std::string& message) {
    Log::Error(Format("Failed account deletion with code \"{0}\" (\"{1}\")", statusCode, message));
    TellOfFailedDeletion();
}

void CloudSettingsUI::OnGenericError(const std::exception& error) {
    Log::Error(Format("Failed account deletion ({0})", error.what()));
    TellOfFailedDeletion();
}

void CloudSettingsUI::CopyTeskerID() {
    Device::SetClipboard(NakamaManager::Instance()->UserId());
    _copiedText->Owner()->SetActive(true);
    _copiedText->Rebind();
}

}  // namespace ombrik
