#pragma once

#include <string>
#include <vector>

#include "persistence/session/AccountTypes.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class Text;

// The player's account: its id, and the way in and out.
class CloudSettingsUI : public Component {
    DESCRIBED_CLASS(CloudSettingsUI, Component)

public:
    void Init();  // shows how things are now

    void OnLoginButtonClicked(ELoginType loginType);
    void LogOut();
    void DeleteAccount();
    void CopyTeskerID();

private:
    void LogInWith(const std::string& loginType);  // for content
    Task<> LogIn(ELoginType loginType);
    static void OnDeleteError(int statusCode, const std::string& message);
    static void OnGenericError(const std::exception& error);

    Ref<Text> _idText;
    Ref<Animator> _copiedText;
    Ref<SceneObject> _loginRoot;
    Ref<SceneObject> _loggedInRoot;
    std::vector<Ref<SceneObject>> _loginButtons;  // in the order of ELoginType
    std::string _email;                           // as it was typed last
};

}  // namespace ombrik
