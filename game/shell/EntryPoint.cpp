/*
 * Carries the start of the game as one coroutine: terms, nations, credentials and game data follow
 * one another, then loaded is resolved and the login or the main menu opens. Insist wraps the
 * parts that the game cannot do without and repeats them after telling the player why they failed.
 * Without menus, such a failure ends Start, and OnFirstFrame passes it on by rejecting loaded.
 * Slow loads are begun early and awaited later, so that they run beside the other steps.
 */
#include "game/shell/EntryPoint.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/account/Account.h"
#include "game/account/AccountCare.h"
#include "game/account/LoginPopup.h"
#include "game/account/login/FacebookLoginFlow.h"
#include "game/backend/CountryDetector.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserDataUtil.h"
#include "game/backend/UserNation.h"
#include "game/backend/records/Settings.h"
#include "game/career/CareerMode.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/StoreManager.h"
#include "game/economy/Wallet.h"
#include "game/firststeps/Career.h"
#include "game/firststeps/Lessons.h"
#include "game/foundation/BuildInfo.h"
#include "game/foundation/DebugStopwatch.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/ScreenTimeoutUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelManager.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/ScreenFiles.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalToast.h"
#include "game/missions/MissionManager.h"
#include "game/options/Bugreporter.h"
#include "game/race/HUDDebugInfo.h"
#include "game/services/AddressableAssetManager.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"
#include "game/shell/Posters.h"
#include "game/shell/TermsOfServiceMenu.h"
#include "game/shell/Upkeep.h"
#include "game/showroom/MenuBackground.h"
#include "game/simulation/HighscoreManager.h"

using namespace Engine;
using ZarvoNet::Qrux::UserNation;
using ZarvoNet::Qrux::Wallet;

namespace {

constexpr std::string_view lastServerKey = "LastServer";  // its name, in the preferences

}  // namespace

void EntryPoint::OnFirstFrame() {
    // The handler holds a copy of loaded instead of this, so it can reject the promise without
    // touching the component.
    Start().Fail([failed = loaded](const Failure& failure) {
        Log::Error("The game did not start: " + failure.message);
        failed.Reject(failure);
    });
}

Promise<> EntryPoint::Start() {
    Log::Info("Game started\n- Version: " + BuildInfo::version +
              "\n- Branch: " + std::string(BuildInfo::branch));
    if (*HUDDebugInfo::shouldShow) Service<Bugreporter>();
    Service<Onboarding::Lessons>();
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::Never);
    // Begun before the terms are shown, so that the download goes on while the player reads them.
    const std::vector vital{AddressableAssetManager::DownloadDependencies(*this, AssetBundleGroup::vital)};
    // Has to precede the terms, which are the first texts that the player may see.
    Localisation::SetLanguage(
        Application::Current().preferences.GetText("LocalizationLanguage", Localisation::language()));
    if (opensMenus) co_await AcceptTerms();
    co_await AllSettled(vital);  // what is missing can come later
    // Tested again because a run without menus skips AcceptTerms and may get here without consent.
    if (TermsOfServiceMenu::agreedToTos()) {
        Analytics::EnableAnalytics();
        ZarvoNet::FacebookLoginFlow::InitFacebook();
    }
    Analytics::StartupEvent("agreed_to_terms_of_service");

    co_await Insist([this] { return UserNation::LoadNations(*this); }, "Errors/Nations",
                    "load_nations_success", "load_nations_error");
    // Does not fail for want of an account: LoadCredentials deals with a rejection itself, and the
    // start goes on with nobody signed in.
    co_await LoadCredentials();
    if (opensMenus && !notice.empty())
        co_await Tell(Localisation::Text(notice), Localisation::Text("General/OK"));
    object().Add<AccountCare>();  // hears the first answers of the server
    // Another try runs InitializeGame from its beginning, so its steps have to bear being
    // repeated.
    co_await Insist([this] { return InitializeGame(); }, "Errors/Start", "did_set_language",
                    "failed_to_initialize_game");
    // Resolved before the notice about damaged files, so that whoever waits for loading() does not
    // wait for the player's click.
    loaded.Resolve();
    if (opensMenus && Utils::FileUtil::damagedRecordCount() > 0)
        co_await Tell(
            Localisation::Text("Errors/Damaged") + "\n\n" + GamePaths::userData().unsafePath().string(),
            Localisation::Text("General/OK"));
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::SystemSetting);
    object().Add<Upkeep>();
    // The login goes before the menu and opens it when it closes. With both flags false nothing
    // opens here, and the race or scene takes over.
    if (showLoginPopup) {
        ShowLogin();
    } else if (opensMenus) {
        Analytics::StartupEvent("refresh_daily_goals");
        MissionManager::RefreshDailyGoals();
        OpenMainMenu();
    }

    // The flag will be at hand when the player is asked where he is from.
    const auto* nation = UserNation::GetNation(co_await CountryDetector::FindCountryCode(*this));
    ZarvoNet::CountryFlag::ImageOf(nation ? nation->id : "US").GetTexture2D(*this);
}

Promise<> EntryPoint::AcceptTerms() {
    if (!TermsOfServiceMenu::agreedToTos()) {
        Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.volume = 0.5f, .fadeTime = 10});
        // Copies of a Deferred share one promise, so the copy in the callback wakes this
        // coroutine.
        const Deferred<> accepted;
        TermsOfServiceMenu::Open()->Init([accepted] { accepted.Resolve(); });
        co_await accepted.promise();
    }
    // Opened whether or not the terms had to be shown. ShowLogin closes it, or OpenMainMenu when
    // no race follows.
    LoadingScreen::OpenImmediate().InitStandard();
}

// The parameters are values, so that the coroutine owns them across its waits and can call part
// again in a later round.
Promise<> EntryPoint::Insist(std::function<Promise<>()> part, std::string advice, std::string success,
                             std::string failure) {
    for (;;) {
        // Carries the failure out of the handler, because co_await is not allowed inside a catch
        // block.
        Failure cause;
        try {
            co_await part();
            Analytics::StartupEvent(success);
            co_return;
        } catch (const Rejection& rejection) {
            cause = rejection.failure;
        }
        const std::string reason = ErrorUtil::GetDetailedMessage(cause);
        Log::Error("The game cannot start: " + reason);
        Analytics::StartupEvent(failure, reason);
        // Leaves before the popup, which nobody could answer without menus. The rejection then
        // ends Start.
        if (!opensMenus) throw Rejection(cause);
        co_await Tell(Localisation::Text(advice) + " " + reason, Localisation::Text("General/TryAgain"));
    }
}

// This is no coroutine, so the reference to button is needed only until it returns. The callback's
// copy of read keeps the promise alive until the click.
Promise<> EntryPoint::Tell(std::string text, const std::string& button) {
    const Deferred<> read;
    GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Title"), std::move(text), button,
                                    [read] { read.Resolve(); });
    return read.promise();
}

// Ends normally in all three cases: no file, a loaded credential, or a failure that the player has
// been told of. In the first and the last, GlobalSettings gets no credential from here.
Promise<> EntryPoint::LoadCredentials() {
    // The preference still names the server of the last run here; FollowServer overwrites it later
    // in the start.
    Account::TakeAlong({Application::Current().preferences.GetText(lastServerKey)});
    if (!GamePaths::credential().Exists()) {
        Analytics::StartupEvent("no_credentials_file");
        co_return;
    }
    // Filled in the handler and used after it, since the popup below has to be awaited outside the
    // catch block.
    std::string reason;
    try {
        const auto credential = co_await ZarvoNet::Credential::Load(*this);
        if (credential.isNewAccount) ZarvoNet::LoginProvider::TakeProgressAlong(credential);
        Service<ZarvoNet::GlobalSettings>().credential = credential;
        Analytics::StartupEvent("load_credentials_success");
        co_return;
    } catch (const Rejection& rejection) {
        reason = rejection.failure.message;
    }
    Analytics::StartupEvent("load_credentials_error", reason);
    Log::Error("The player is not signed in: " + reason);
    co_await Tell(Localisation::Text("Errors/Account"), Localisation::Text("General/OK"));
}

// Loads what does not depend on the player side by side, then his data and wallet one after the
// other, and only then books, synchronises and uploads. A rejection from a plain co_await reaches
// Insist, which starts over.
Promise<> EntryPoint::InitializeGame() {
    const DebugStopwatch stopwatch;
    Utils::TimeUtil::UpdateTimeZoneInfo();
    Analytics::StartupEvent("updated_time_zone");
    UnsyncedTrackStats::LoadIfNeeded();
    Analytics::StartupEvent("loaded_virtual_items");
    DailyGoalToast::Preload();
    // Takes its time beside the steps below and is awaited near the end.
    const std::vector levels{LevelManager::LoadBundledLevels(*this)};
    const std::vector tables{Catalogues::Load(*this), MissionManager::Load(*this)};
    std::vector<Promise<>> screens;
    if (opensMenus) {
        screens.push_back(ReadScreensAhead(*this, {"Menu/Menus/MainMenu", "Menu/Widgets/TopBar"}));
        MenuBackground::Load();
    }
    // All passes on the failure of a table and so fails this attempt. The levels and screens are
    // awaited with AllSettled, which waits for their end however they turn out.
    co_await All(tables);
    Analytics::StartupEvent("loaded_cvs_files");
    co_await UserDataManager::LoadAll(*this);
    // The settings belong to the user data, so they can be applied only after LoadAll.
    UserDataManager::Get<ZarvoNet::Qrux::UserData::Settings>().data.UpdateGraphicsQuality();
    StoreManager::ClearDeprecatedItems();
    Analytics::StartupEvent("loaded_user_data");
    co_await Wallet::Load(*this);
    Analytics::StartupEvent("loaded_wallet");
    // Stands between loading and uploading: when the server has changed, TellAllAgain has run
    // before anything below is sent.
    FollowServer();
    // The equipment and the missed prizes are booked before the wallet is synchronised, so that
    // they are in it by then.
    Service<Wallet>().TakeStartEquipment();
    CareerMode::PayMissedPrizes();
    Analytics::StartupEvent("took_start_equipment");
    if (Service<Wallet>().isTimeToSynchronize()) Service<Wallet>().Synchronize();
    UserDataManager::UploadUserData();
    CareerManager::InitAllZoneProgress();
    ZarvoNet::HighscoreManager::SyncNow();
    co_await AllSettled(levels);
    co_await AllSettled(screens);
    Service<AdsManager>().Initialize(std::make_unique<Posters>());
    Service<DraftManager>();  // sends what the last run could not
    Utils::UserDataUtil::DeleteOtherPlayersData(*this);
    stopwatch.Report("The game was loaded in {0}");
}

// Another server than the last one hears all that the player has won meanwhile.
void EntryPoint::FollowServer() {
    Preferences& preferences = Application::Current().preferences;
    const std::string& server = Service<ZarvoNet::ServerName>().text;
    if (preferences.GetText(lastServerKey) == server) return;
    // Comes before the new name is saved: if the program ends in between, the next start still
    // finds the old name and does this again.
    AccountCare::TellAllAgain();
    preferences.SetText(lastServerKey, server);
    preferences.Save();
}

void EntryPoint::ShowLogin() {
    Service<LoadingScreen>().Close();
    Analytics::StartupEvent("show_login");
    LoginPopup& login = *LoginPopup::Open();
    // No menu lies behind the popup yet, as the main menu opens only when it closes.
    login.canvas->useOpaqueBackground = true;
    // Runs on closing and does not ask whether the player has signed in; the menu opens either
    // way.
    login.onClose = [this] {
        Analytics::StartupEvent("login_complete");
        OpenMainMenu();
    };
}

void EntryPoint::OpenMainMenu() {
    Analytics::StartupEvent("open_main_menu");
    TopBar::SetActive(true);
    Menu<>::OpenMainMenu([] {
        Analytics::StartupEvent("main_menu_opened");
        // Who is new begins with a race; the menu waits behind it.
        const auto race = Onboarding::Career::PlayFirstUnplayedTutorialTrack();
        race.Fail([](const Failure& failure) {
            Analytics::StartupEvent("failed_to_start_onboarding_track", failure.message);
        });
        // The callback keeps a copy of the promise to read its result. After a rejection there is
        // no value, so that is tested first. A failed start or a false value leaves the player in
        // the menu, and the loading screen closes; with true it is left open for the race.
        race.Finally([race] {
            if (race.isRejected() || !race.value()) Service<LoadingScreen>().Close();
        });
    });
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 2});
    Service<Audio>().MusicFadeToVolume(1, 2);  // the terms were read to softer music
}
