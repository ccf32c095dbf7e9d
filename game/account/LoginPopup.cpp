/*
 * Leads the player from a choice of sign-ins to an account, with one of four screens visible at a
 * time. SignIn starts a flow on a scene object of its own, and Finish waits for its result: an
 * existing account goes straight to LoggedIn, while for a new one the function that makes it is
 * kept in createNewAccount until CreateAccount has a name. LoggedIn uploads or loads the records,
 * closes the popup and calls onLoggedIn. Whether createNewAccount is set also decides where the
 * player lands after an error.
 */
#include "game/account/LoginPopup.h"

#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/account/Account.h"
#include "game/account/UsernameValidator.h"
#include "game/account/login/AppleLoginFlow.h"
#include "game/account/login/AppleSignIn.h"
#include "game/account/login/FacebookLoginFlow.h"
#include "game/account/login/GameCenterLoginFlow.h"
#include "game/account/login/GooglePlayLoginFlow.h"
#include "game/account/login/GuestLoginFlow.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/CareerManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/Wallet.h"
#include "game/foundation/StringExt.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuCanvas.h"
#include "game/menus/TopBar.h"
#include "game/missions/MissionManager.h"
#include "game/race/GameMode.h"
#include "game/services/Analytics.h"
#include "game/services/GameServices.h"
#include "game/services/SocialNetwork.h"

using namespace Engine;
using ZarvoNet::CreateAccountResult;
using ZarvoNet::GlobalSettings;
using ZarvoNet::LoginResult;
using ZarvoNet::Qrux::UserData::Stats;

ENGINE_TYPE(LoginPopup)

namespace {

// What every player needs, in an account that this device did not know.
void HandleReplacedUserData() {
    Service<ZarvoNet::Qrux::Wallet>().TakeStartEquipment();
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
    // No other device can use a guest's account.
    promiseText->SetTerm(hasProviders ? "Menus/Login/Details" : "Menus/Login/GuestDetails");
    if (!hasProviders) loginScreen->Find<Rectangle>()->SetHeight(heightForGuests);
    ShowLogin();
}

void LoginPopup::OnFirstFrame() {
    Analytics::Login("open_popup", false);
    SuggestUsername();
}

Promise<> LoginPopup::SuggestUsername() {
    return ZarvoNet::API::GetUsernameSuggestion::SendRequest(*this).Then(*this, [this](const auto& answer) {
        // A name from before goes ahead of the server's suggestion. Either is set only when the
        // answer comes; without one the earlier value stays.
        suggestedUsername = usernameBefore.empty() ? answer.username : usernameBefore;
    });
}

void LoginPopup::ShowScreen(const SceneObject& screen) {
    for (SceneObject* each : {&*loginScreen, &*createNewAccountScreen, &*loadingScreen, &*errorScreen})
        each->SetActive(each == &screen);
    title->SetActive(&screen != &*loadingScreen);
    title->Find<Rectangle>()->SetSize(screen.Find<Rectangle>()->size());
    // Once he has typed a name, it stays in the field when he returns here from an error.
    if (&screen == &*createNewAccountScreen && !didTypeUsername) usernameInput->SetText(suggestedUsername);
}

void LoginPopup::ShowLogin() {
    // Without it, OnClickErrorOk leads back to this screen and not to the one for a new account.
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
    Analytics::Login("click_login", false, analyticsLoginMethod);
    ShowScreen(*loadingScreen);
    // Each attempt has an object of its own, so that removing it takes away what its flow has put
    // there, and nothing else of the popup.
    if (attempt) attempt->Remove();
    attempt = SceneObject::Create("Attempt", &object());
    // The creator holds its own copy of the reference to the attempt, as the member may point to a
    // later one by the time it is called. The promise of Finish can be dropped because Finish
    // shows a failed login itself.
    Finish(Flow::Login(*attempt, AskToReplaceProgress),
           [place = attempt](const ZarvoNet::NewAccount& account) {
               return Flow::CreateNewAccount(account, *place);
           });
}

void LoginPopup::CallOff() {
    const auto* flow = attempt ? attempt->Find<ZarvoNet::LoginProvider>() : nullptr;
    // While the provider is signing in, calling off has no effect and the loading screen stays.
    if (flow && flow->isSigningIn) return;
    if (attempt) attempt->RemoveNow();
    isLoggingInAsGuest ? Close() : ShowLogin();
}

Promise<bool> LoginPopup::AskToReplaceProgress(const ZarvoNet::Credential& account) {
    // Without a single attempt there is no progress to lose, so he is not asked.
    if (UserDataManager::Get<Stats>().data.totalAttempts == 0) return Promise<bool>::Resolved(true);
    return AlertPopup::ShowNonLocalized(
               AlertPopup::Type::Warning, account.username, Localisation::Text("Menus/Login/Replace"),
               Localisation::Text("Menus/Main/LogIn"), Localisation::Text("General/Cancel"))
        .Then([](AlertPopup::Button answer) { return answer == AlertPopup::Button::Yes; });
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

void LoginPopup::SignInAsGuest() {
    isLoggingInAsGuest = true;
    ShowScreen(*loadingScreen);
    // The suggestion has to be there before the flow starts: a guest account is created under it
    // at once, with no screen to type a name. If it cannot be fetched, the error is shown and no
    // flow begins.
    SuggestUsername().Done(*this, [this] { OnClickGuest(); }).Fail(*this, [this](const Failure& failure) {
        ShowError(failure);
    });
}

void LoginPopup::OnClickGuest() {
    isLoggingInAsGuest = true;
    SignIn<ZarvoNet::GuestLoginFlow>();
}

// Takes both parameters by value, because it goes on after SignIn has returned.
Promise<> LoginPopup::Finish(Promise<LoginResult> login, Creator creator) {
    LoginResult result;
    try {
        result = co_await login;
    } catch (const Rejection& rejection) {
        Analytics::Login("failed", false, analyticsLoginMethod, rejection.failure.message);
        ShowError(rejection.failure);
        co_return;
    }
    switch (result.status) {
        case LoginResult::Status::Canceled:
            Analytics::Login("canceled", false, analyticsLoginMethod);
            ShowLogin();
            break;
        case LoginResult::Status::CreateNewAccount:
            Analytics::Login("create_new_account", true, analyticsLoginMethod);
            // Kept for the click on the button, since this function ends before the player has
            // chosen a name.
            createNewAccount = std::move(creator);
            titleText->SetTerm("Menus/Login/NewAccount");
            createNewAccountName->text = Localisation::Text(
                "Menus/Login/Connected", {{"ACCOUNT", RichText::Literal(result.socialNetworkAccount)},
                                          {"NAME", RichText::Literal(result.socialNetworkUsername)}});
            ShowScreen(*createNewAccountScreen);
            break;
        case LoginResult::Status::LoginExistingAccount:
            Analytics::Login("existing_account", true, analyticsLoginMethod);
            if (result.credential.isNewAccount)
                Analytics::Login("existing_account_from_other_game", true, analyticsLoginMethod);
            // An existing account can still be marked as new. LoggedIn then uploads the records of
            // this device to it instead of loading any.
            co_await LoggedIn(result.credential.isNewAccount);
            break;
        case LoginResult::Status::CreateGuestAccount:
            createNewAccount = std::move(creator);
            co_await CreateAccount(suggestedUsername);
            break;
    }
}

Promise<> LoginPopup::CreateAccount(std::string username) {
    ShowScreen(*loadingScreen);
    Report("click_create_account", username);
    CreateAccountResult result;
    try {
        const auto creation = createNewAccount({username});
        result = co_await creation;
    } catch (const Rejection& rejection) {
        Report("failed", username, rejection.failure.message);
        ++createNewAccountRetry;
        // The creator is still set, so after the error the player comes back to the name and can
        // try again. A guest, who has no such screen, leaves the popup instead.
        ShowError(rejection.failure);
        co_return;
    }
    if (result.status == CreateAccountResult::Status::Success) {
        Report("success", username);
        if (!avatarChooser->isDefaultAvatarSelected()) {
            Report("has_avatar", username);
            // Held in a vector for AllSettled, which lets a failed upload pass, and asked for its
            // outcome afterwards. The sign-in goes on in either case.
            const std::vector avatar{avatarChooser->UploadAvatar(*this)};
            co_await AllSettled(avatar);  // he can choose one later, too
            Report(avatar[0].isResolved() ? "avatar_upload_success" : "avatar_upload_failed", username);
        }
        co_await LoggedIn(true);
        co_return;
    }
    Report("username_unavailable", username);
    ++createNewAccountRetry;
    // Has to come before CheckUsername, which asks whether the name is available to choose its
    // hint.
    UsernameValidator::MarkUnavailable(username);
    didTypeUsername = true;  // the name that was refused stands there
    ShowScreen(*createNewAccountScreen);
    usernameInput->SetText(username);
    CheckUsername(username, true);
}

// A new account has no records yet, so those of this device go up. For an existing one the
// server's records come down in place of what was known here.
Promise<> LoginPopup::LoggedIn(bool isNewAccount) {
    if (isNewAccount) {
        UserDataManager::UploadUserData();
    } else {
        // Load resolves even when the server did not answer, so whether it worked has to be asked
        // separately. The player is signed in either way.
        co_await Account::Load(*this);
        // Without an answer nobody knows what the account lacks.
        if (UserDataManager::isAccountKnown()) {
            HandleReplacedUserData();
        } else {
            Analytics::Login("load_user_data_failed", true, analyticsLoginMethod);
            GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Login/NotLoadedTitle"),
                                            Localisation::Text("Menus/Login/NotLoaded"));
        }
    }
    Analytics::Login("finished", true, analyticsLoginMethod);
    Close();
    if (onLoggedIn) onLoggedIn(isNewAccount);
}

// --- A new account

void LoginPopup::Report(std::string_view action, const std::string& username, std::string_view error) const {
    Analytics::CreateAccountEvent(action, createNewAccountRetry, didTypeUsername,
                                  UsernameValidator::IsValid(username), error);
}

void LoginPopup::OnUsernameChanged(const std::string& text) {
    const std::string name(StringExt::Trim(text));
    // The suggestion itself does not count as typed. The exchange is reached only for a different
    // name and sets the flag for good, so that just the first such edit is reported.
    if (name != suggestedUsername && !std::exchange(didTypeUsername, true)) Report("edit_username", name);
    CheckUsername(name, false);
}

void LoginPopup::OnEndEditUsername(const std::string& text) {
    const std::string name(StringExt::Trim(text));
    // Puts the trimmed name back, so that the field shows exactly what is checked.
    usernameInput->SetText(name);
    CheckUsername(name, true);
    if (!UsernameValidator::IsValid(name)) Report("invalid_username", name);
    if (!std::exchange(didEndEditUsername, true)) Report("end_edit_username", name);
}

// The first reason that fits gives the hint. A name below the minimum length gets none for its
// length until editing has ended, as he may still be typing, and an empty field gets none for it
// at all. Wrong characters count only from the minimum length on, so a short name with one of them
// is called too short at the end.
void LoginPopup::CheckUsername(const std::string& name, bool isComplete) {
    using namespace UsernameValidator;
    const char* hint = "";
    if (name.size() >= minLength && name.find_first_not_of(validCharacters) != name.npos)
        hint = "Menus/Login/InvalidCharacters";
    else if (name.size() > maxLength)
        hint = "Menus/Login/TooLong";
    else if (!IsUsernameAvailable(name))
        hint = "Menus/Login/Unavailable";
    else if (name.size() < minLength && !name.empty() && isComplete)
        hint = "Menus/Login/TooShort";
    // The first character of an empty hint is the terminating zero, which hides the object.
    usernameHint->object().SetActive(*hint);
    usernameHint->SetTerm(hint);
    // Goes by the validator and not by the hint, which is missing for a short name while he is
    // typing.
    createNewAccountButton->isInteractable = IsValid(name);
}

void LoginPopup::OnClickCreateAccount() {
    if (createNewAccountButton->isInteractable) CreateAccount(UsernameValidator::Trim(usernameInput->text()));
}

void LoginPopup::OnClickCancelCreateAccount() {
    Report("click_cancel", usernameInput->text());
    // This drops the creator, so he has to sign in again before he can create an account. The
    // request after it fetches a suggestion for that next try.
    ShowLogin();
    SuggestUsername();
}

// --- Ways back

void LoginPopup::OnClickErrorOk() {
    // Comes first, because a guest can have a creator too but never saw the screen for a name.
    if (isLoggingInAsGuest)
        Close();
    else if (createNewAccount)
        ShowScreen(*createNewAccountScreen);
    else
        ShowLogin();
}

// Goes by the screen that is visible. From the login screen, going back means playing as a guest
// where that is allowed, and closing where it is not.
void LoginPopup::OnClickBack() {
    if (loadingScreen->isActiveItself())
        CallOff();
    else if (errorScreen->isActiveItself())
        OnClickErrorOk();
    else if (createNewAccountScreen->isActiveItself())
        OnClickCancelCreateAccount();
    else if (isGuestLoginAllowed)
        OnClickGuest();
    else
        Close();
}

void LoginPopup::OnClickClose() {
    // Closes only from the login screen; on the others it is one step back.
    loginScreen->isActiveItself() ? Close() : OnClickBack();
}

void LoginPopup::SignInFor(std::function<void()> next, bool guestLoginAllowed) {
    // Nothing is opened for a player who is signed in, and next runs before this returns.
    if (Service<GlobalSettings>().isLoggedIn()) return next();
    Open()->Init(guestLoginAllowed).onLoggedIn = [next = std::move(next)](bool isNewAccount) {
        // A new account keeps the records of this device, so the menus still hold. An existing one
        // brings its own, and the main menu is built anew before next runs. If he leaves without
        // signing in, next is not called.
        isNewAccount ? next() : ReloadMainMenu(next);
    };
}

void LoginPopup::ReloadMainMenu(std::function<void()> next) {
    // The rebuilding waits until the loading screen has faded in, so that the player does not see
    // the menus vanish.
    LoadingScreen::Open().InitStandard().onFadeInComplete = [next = std::move(next)] {
        if (auto* race = FindInScenes<GameMode>()) race->Unload();
        // The old canvas goes at once, so that it is no longer there when the new main menu is
        // opened.
        Service<MenuCanvas>().object().RemoveNow();
        TopBar::SetActive(true);
        // The loading screen stays until the main menu reports back. Next comes last: a popup that
        // it opens would otherwise be destroyed with the old ones.
        Menu<>::OpenMainMenu([next] {
            Popup<>::DestroyAll();
            Service<LoadingScreen>().Close();
            if (next) next();
        });
    };
}
