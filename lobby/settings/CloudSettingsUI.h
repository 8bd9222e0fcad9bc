#pragma once

#include <functional>
#include <string>
#include <vector>

#include "persistence/session/AccountTypes.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class Text;

// The player's account: shows its id, and has the buttons to log in and out.
class CloudSettingsUI : public Component {
    DESCRIBED_CLASS(CloudSettingsUI, Component)

public:
    void Init();  // shows the present state
    void Update() override;

    void OnLoginButtonClicked(ELoginType loginType);
    void LogOut();
    void DeleteAccount();
    void CopyTeskerID();

private:
    void LogInWith(const std::string& loginType);  // called by buttons in content
    Task<> LogIn(ELoginType loginType);
    static void AskBefore(std::string question, const char* confirmKey, std::function<void()> leave);
    static Task<> AskBeforeLogOut();
    static void OnDeleteError(int statusCode, const std::string& message);
    static void OnGenericError(const std::exception& error);

    Ref<Text> _idText;
    Ref<Animator> _copiedText;
    Ref<SceneObject> _loginRoot;
    Ref<SceneObject> _loggedInRoot;
    std::vector<Ref<SceneObject>> _loginButtons;  // in the order of ELoginType
    std::string _email;                           // the address that was typed last
};

}  // namespace ombrik
