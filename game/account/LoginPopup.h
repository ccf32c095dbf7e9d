#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/account/AvatarChooser.h"
#include "game/account/login/LoginFlow.h"
#include "game/menus/Popup.h"

#include <functional>
#include <string>
#include <vector>

/// Where the player signs in, or makes an account and chooses his name.
class LoginPopup : public Popup<LoginPopup> {
public:
    /// After he has signed in. A new account has taken over his progress; with one that he had before, all
    /// screens show what is over: see ReloadMainMenu.
    std::function<void(bool isNewAccount)> onLoggedIn;

    std::string usernameBefore;  ///< that the player would like to keep, if he had an account elsewhere

    std::string analyticsLoginMethod;  ///< how he signs in, as analytics know it

    /// One of them shows.
    Engine::Ref<Engine::SceneObject> loginScreen, createNewAccountScreen, loadingScreen, errorScreen;
    Engine::Ref<Engine::SceneObject>
        title;  ///< name, frame and way out: all but the wheel of the loading screen
    Engine::Ref<Engine::LocalisedText> titleText;
    Engine::Ref<Engine::LocalisedText> promiseText;  ///< what the player gains

    /// Only those of networks and services that there are.
    Engine::Ref<Engine::SceneObject> providers;
    Engine::Ref<Engine::SceneObject> facebookLoginButton, googlePlayLoginButton, appleSignInButton;

    Engine::Ref<Engine::Text> createNewAccountName;  ///< what the account will be connected to
    Engine::Ref<Engine::InputField> usernameInput;
    Engine::Ref<Engine::LocalisedText> usernameHint;  ///< what is wrong with the name
    Engine::Ref<AvatarChooser> avatarChooser;
    Engine::Ref<Engine::Button> createNewAccountButton;
    Engine::Ref<Engine::Text> errorText;

    /// With guests allowed, the back key signs in as one.
    LoginPopup& Init(bool guestLoginAllowed);
    /// Makes an account for a guest without asking him anything.
    void SignInAsGuest();

    /// Goes on to what needs an account, at once or after the player has signed in.
    static void SignInFor(std::function<void()> next, bool guestLoginAllowed = false);
    /// After signing in to an account that the player had before: makes all menus anew, and goes on from
    /// there.
    static void ReloadMainMenu(std::function<void()> next = {});

    void OnCreate() override;
    void OnFirstFrame() override;
    void OnClickFacebook();
    void OnClickGooglePlay();
    void OnClickGameCenter();
    void OnClickAppleSignIn();
    void OnClickGuest();
    void OnUsernameChanged(const std::string& text);
    void OnEndEditUsername(const std::string& text);
    void OnClickCreateAccount();
    void OnClickCancelCreateAccount();
    void OnClickErrorOk();
    void OnClickBack() override;
    /// The cross: nobody becomes a guest by it.
    void OnClickClose();

    ENGINE_DESCRIBE(LoginPopup, (Popup), loginScreen, createNewAccountScreen, loadingScreen, errorScreen,
                    title, titleText, promiseText, providers, facebookLoginButton, googlePlayLoginButton,
                    appleSignInButton, createNewAccountName, usernameInput, usernameHint, avatarChooser,
                    createNewAccountButton, errorText, OnClickFacebook, OnClickGooglePlay, OnClickGameCenter,
                    OnClickAppleSignIn, OnClickGuest, OnUsernameChanged, OnEndEditUsername,
                    OnClickCreateAccount, OnClickCancelCreateAccount, OnClickErrorOk, OnClickClose)

private:
    using Creator =
        std::function<Engine::Promise<ZarvoNet::CreateAccountResult>(const ZarvoNet::NewAccount&)>;

    template <class Flow>
    void SignIn();
    /// The player does not want to wait for the server.
    void CallOff();
    /// What he has done on this device without the account would be gone without a word.
    static Engine::Promise<bool> AskToReplaceProgress(const ZarvoNet::Credential& account);
    Engine::Promise<> Finish(Engine::Promise<ZarvoNet::LoginResult> login, Creator creator);
    Engine::Promise<> CreateAccount(std::string username);
    Engine::Promise<> LoggedIn(bool isNewAccount);

    void ShowScreen(const Engine::SceneObject& screen);
    void ShowLogin();
    void ShowError(const Engine::Failure& failure);
    Engine::Promise<> SuggestUsername();
    /// Reports a step on the way to a new account.
    void Report(std::string_view action, const std::string& username, std::string_view error = {}) const;
    /// Says what is wrong with a name; a short one may still grow while the player types.
    void CheckUsername(const std::string& name, bool isComplete);

    Engine::Ref<Engine::SceneObject> attempt;  ///< has what signs in, and all its requests
    Creator createNewAccount;                  ///< of the way that the player has chosen
    std::string suggestedUsername;
    bool didTypeUsername = false;
    bool didEndEditUsername = false;
    int createNewAccountRetry = 0;  ///< how often it has failed
    bool isGuestLoginAllowed = false;
    bool isLoggingInAsGuest = false;
};
