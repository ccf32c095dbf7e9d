/*
 * Leads a player from choosing a way to sign in to an account that is ready. Each sign-in button
 * runs SignIn, which hands its flow's login to Finish; the result leads back to the login screen,
 * to the choice of a name, to a guest account or on to LoggedIn. createNewAccount holds the flow's
 * way to create an account while the player picks a name, and ShowLogin clears it. ShowScreen
 * shows one of four screens, and the error and back buttons go by what is showing and stored.
 */
#include "game/menus/hub/LoginPopup.h"

#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/Wallet.h"
#include "game/backend/login/AppleLoginFlow.h"
#include "game/backend/login/AppleSignIn.h"
#include "game/backend/login/FacebookLoginFlow.h"
#include "game/backend/login/GameCenterLoginFlow.h"
#include "game/backend/login/GooglePlayLoginFlow.h"
#include "game/backend/login/GuestLoginFlow.h"
#include "game/economy/CareerManager.h"
#include "game/economy/StoreManager.h"
#include "game/foundation/StringExt.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuCanvas.h"
#include "game/menus/hub/MainMenu.h"
#include "game/menus/hub/TopBar.h"
#include "game/menus/hub/UsernameValidator.h"
#include "game/missions/MissionManager.h"
#include "game/race/GameMode.h"
#include "game/services/GameServices.h"
#include "game/services/SocialNetwork.h"

using namespace Engine;
using ZarvoNet::CreateAccountResult;
using ZarvoNet::GlobalSettings;
using ZarvoNet::LoginResult;

ENGINE_TYPE(LoginPopup)

namespace {

// What every player needs, in an account that this device did not know.
void HandleReplacedUserData() {
    ZarvoNet::Qrux::Wallet::instance().TakeStartEquipment();
    CareerManager::InitAllZoneProgress();
    MissionManager::RefreshDailyGoals();
    StoreManager::ClearDeprecatedItems();
}

}  // namespace

LoginPopup& LoginPopup::Init(bool guestLoginAllowed) {
    isGuestLoginAllowed = guestLoginAllowed;
    return *this;
}

void LoginPopup::OnCreate() {
    Popup::OnCreate();
    facebookLoginButton->SetActive(SocialNetwork::Current() != nullptr);
    googlePlayLoginButton->SetActive(GameServices::isAvailable());
    appleSignInButton->SetActive(ZarvoNet::AppleSignIn::isSupported);
    constexpr float heightForGuests = 296;
    const bool hasProviders =
        SocialNetwork::Current() || GameServices::isAvailable() || ZarvoNet::AppleSignIn::isSupported;
    providers->SetActive(hasProviders);
    // This must come before ShowLogin, because ShowScreen copies the screen's height to the title.
    if (!hasProviders) loginScreen->Find<Rectangle>()->SetHeight(heightForGuests);
    ShowLogin();
}

void LoginPopup::OnFirstFrame() {
    GlobalSettings::Current().isSyncingAllowed = true;
    SuggestUsername();
}

void LoginPopup::SuggestUsername() {
    ZarvoNet::API::GetUsernameSuggestion::SendRequest(*this).Done(
        *this, [this](const auto& answer) { suggestedUsername = answer.username; });
}

void LoginPopup::ShowScreen(const SceneObject& screen) {
    for (SceneObject* each : {&*loginScreen, &*createNewAccountScreen, &*loadingScreen, &*errorScreen})
        each->SetActive(each == &screen);
    title->SetActive(&screen != &*loadingScreen);
    title->Find<Rectangle>()->SetHeight(screen.Find<Rectangle>()->size().y);
    // The suggestion goes into the field only as long as the player has not typed a name of his
    // own; coming back after an error would otherwise wipe it out.
    if (&screen == &*createNewAccountScreen && !didTypeUsername) usernameInput->SetText(suggestedUsername);
}

void LoginPopup::ShowLogin() {
    // Without a stored creator OnClickErrorOk leads back here and not to the name screen.
    createNewAccount = nullptr;
    titleText->SetTerm("Menus/Login/Title");
    ShowScreen(*loginScreen);
}

void LoginPopup::ShowError(const Failure& failure) {
    errorText->text = Localisation::Text("Menus/Login/Failed") + "\n\n" + ErrorUtil::GetUserMessage(failure);
    ShowScreen(*errorScreen);
}

// --- Ways to sign in

template <class Flow>
void LoginPopup::SignIn() {
    analyticsLoginMethod = Flow::analyticsLoginMethod;
    ShowScreen(*loadingScreen);
    // Creation is handed on as a function, since the login's result decides whether an account
    // must be made.
    Finish(Flow::Login(object()), [this](const ZarvoNet::NewAccount& account) {
        return Flow::CreateNewAccount(account, object());
    });
}

void LoginPopup::OnClickFacebook() {
    SignIn<ZarvoNet::FacebookLoginFlow>();
}

void LoginPopup::OnClickGooglePlay() {
    SignIn<ZarvoNet::GooglePlayLoginFlow>();
}

void LoginPopup::OnClickGameCenter() {
    SignIn<ZarvoNet::GameCenterLoginFlow>();
}

void LoginPopup::OnClickAppleSignIn() {
    SignIn<ZarvoNet::AppleLoginFlow>();
}

void LoginPopup::OnClickGuest() {
    isLoggingInAsGuest = true;
    SignIn<ZarvoNet::GuestLoginFlow>();
}

// Both arguments are taken by value because the coroutine still needs them after SignIn has
// returned.
Promise<> LoginPopup::Finish(Promise<LoginResult> login, Creator creator) {
    LoginResult result;
    try {
        result = co_await login;
    } catch (const Rejection& rejection) {
        ShowError(rejection.failure);
        co_return;
    }
    switch (result.status) {
        case LoginResult::Status::Canceled: ShowLogin(); break;
        case LoginResult::Status::CreateNewAccount:
            createNewAccount = std::move(creator);
            titleText->SetTerm("Menus/Login/NewAccount");
            createNewAccountName->text =
                Localisation::Text("Menus/Login/Connected", {{"ACCOUNT", RichText::Literal(result.socialNetworkAccount)},
                                               {"NAME", RichText::Literal(result.socialNetworkUsername)}});
            ShowScreen(*createNewAccountScreen);
            break;
        case LoginResult::Status::LoginExistingAccount:
            co_await LoggedIn(result.credential.isNewAccount);
            break;
        case LoginResult::Status::CreateGuestAccount:
            // A guest is not asked for a name: the suggestion is used. If it is refused,
            // CreateAccount opens the name screen, and the stored creator serves the next try.
            createNewAccount = std::move(creator);
            co_await CreateAccount(suggestedUsername);
            break;
    }
}

// The name is a copy, as the caller's string may be gone before the answer comes.
Promise<> LoginPopup::CreateAccount(std::string username) {
    ShowScreen(*loadingScreen);
    CreateAccountResult result;
    try {
        const auto creation = createNewAccount({username});
        result = co_await creation;
    } catch (const Rejection& rejection) {
        ShowError(rejection.failure);
        co_return;
    }
    if (result.status == CreateAccountResult::Status::Success) {
        co_await LoggedIn(true);
        co_return;
    }
    // Any status but success counts as a refused name. It is marked before CheckUsername runs, so
    // that the check can take it into account, and didTypeUsername is set before ShowScreen, which
    // would otherwise write the suggestion.
    UsernameValidator::MarkUnavailable(username);
    didTypeUsername = true;  // the name that was refused stands there
    ShowScreen(*createNewAccountScreen);
    usernameInput->SetText(username);
    CheckUsername(username, true);
}

// For a new account the user data is uploaded; for an existing one it is loaded, and the popup
// stays open until that is done.
Promise<> LoginPopup::LoggedIn(bool isNewAccount) {
    if (isNewAccount) {
        UserDataManager::UploadUserData();
    } else {
        co_await UserDataManager::LoadAccount(*this);
        // Without an answer nobody knows what the account lacks.
        if (UserDataManager::isAccountKnown())
            HandleReplacedUserData();
        else
            GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Login/NotLoadedTitle"), Localisation::Text("Menus/Login/NotLoaded"));
    }
    Close();
    if (onLoggedIn) onLoggedIn(isNewAccount);
}

// --- A new account

void LoginPopup::OnUsernameChanged(const std::string& text) {
    const std::string name(StringExt::Trim(text));
    // Once set the flag stays set, even if the player goes back to the suggested name.
    didTypeUsername |= name != suggestedUsername;
    CheckUsername(name, false);
}

void LoginPopup::OnEndEditUsername(const std::string& text) {
    const std::string name(StringExt::Trim(text));
    usernameInput->SetText(name);
    CheckUsername(name, true);
}

// The order decides which hint wins: too long, then unavailable, then bad characters. A name that
// is merely short gets no hint while the player types; "TooShort" waits for isComplete, and an
// empty name is not called short.
void LoginPopup::CheckUsername(const std::string& name, bool isComplete) {
    using namespace UsernameValidator;
    const char* hint = "";
    if (name.size() > maxLength)
        hint = "Menus/Login/TooLong";
    else if (!IsUsernameAvailable(name))
        hint = "Menus/Login/Unavailable";
    else if (name.size() >= minLength && !IsValid(name))
        hint = "Menus/Login/InvalidCharacters";
    else if (name.size() < minLength && !name.empty() && isComplete)
        hint = "Menus/Login/TooShort";
    // An empty hint begins with the null character, which counts as false and hides the label.
    usernameHint->object().SetActive(*hint);
    usernameHint->SetTerm(hint);
    createNewAccountButton->isInteractable = IsValid(name);
}

void LoginPopup::OnClickCreateAccount() {
    CreateAccount(UsernameValidator::Trim(usernameInput->text()));
}

void LoginPopup::OnClickCancelCreateAccount() {
    ShowLogin();
    SuggestUsername();
}

// --- Ways back

void LoginPopup::OnClickErrorOk() {
    // Guests come first: their sign-in may have stored a creator too, but after an error the popup
    // closes and does not ask for a name.
    if (isLoggingInAsGuest)
        Close();
    else if (createNewAccount)
        ShowScreen(*createNewAccountScreen);
    else
        ShowLogin();
}

// Back acts like the button of the screen that shows: OK on an error, cancel on the name screen.
// On the login screen it signs in as a guest where that is allowed, and closes the popup
// otherwise.
void LoginPopup::OnClickBack() {
    if (loadingScreen->isActiveItself()) return;  // what goes on cannot be called off
    if (errorScreen->isActiveItself())
        OnClickErrorOk();
    else if (createNewAccountScreen->isActiveItself())
        OnClickCancelCreateAccount();
    else if (isGuestLoginAllowed)
        OnClickGuest();
    else
        Close();
}

// The old menus are taken down once the loading screen has faded in, and it closes when the main
// menu has opened. The functions capture nothing of this popup, so they do not depend on it when
// DestroyAll clears the popups.
void LoginPopup::ReloadMainMenu() {
    LoadingScreen::Open().InitStandard().onFadeInComplete = [] {
        if (auto* race = FindInScenes<GameMode>()) race->Unload();
        MenuCanvas::instance().object().RemoveNow();
        TopBar::SetActive(true);
        MainMenu::Open([] {
            Popup<>::DestroyAll();
            LoadingScreen::instance().Close();
        });
    };
}
