#include "game/backend/api/Accounts.h"

#include "engine/core/Random.h"
#include "server/Operations.h"
#include "server/Secrets.h"

#include <cstdlib>

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API;
using For = Operations::For;

// --- Logins

void AddPassword(Call& call, std::string_view userId, std::string_view password) {
    const std::string hash = Secrets::HashOf(password);
    call.database.Run("INSERT INTO passwords (userId, hash) VALUES (?, ?)", userId, Bytes{hash});
}

// An account may have many passwords: each device keeps the one that it got, and could not sign in again.
void LogIn(Call& call, const std::string& userId, LoginResponse& answer) {
    answer.userId = userId;
    answer.password = Secrets::NewText(40);
    AddPassword(call, userId, answer.password);
    std::tie(answer.username, answer.authentication) = *call.database.Find<std::string, Authentication>(
        "SELECT username, authentication FROM users WHERE id = ?", userId);
}

std::string AddUser(Call& call, const std::string& userId = Secrets::NewText()) {
    call.database.Run("INSERT INTO users (id) VALUES (?)", userId);
    return userId;
}

// Where players may come from. Names in the database.
constexpr std::string_view googlePlay = "googlePlay", gameCenter = "gameCenter", facebook = "facebook",
                           apple = "apple";

std::optional<std::string> FindAccount(Call& call, std::string_view service, std::string_view id) {
    return call.database.Find<std::string>("SELECT userId FROM identities WHERE service = ? AND id = ?",
                                           service, id);
}

void LogInFrom(Call& call, std::string_view service, const std::string& id, LoginResponse& answer) {
    Call::CheckText(id, "The player's id", 200);
    std::optional<std::string> userId = FindAccount(call, service, id);
    if (!userId) {
        userId = AddUser(call);
        call.database.Run("INSERT INTO identities (service, id, userId) VALUES (?, ?, ?)", service, id,
                          *userId);
    }
    LogIn(call, *userId, answer);
}

// The account of an identity; empty when it has none.
std::string FindAccount(Call& call, const IsConnected::Request& identity) {
    const std::pair<std::string_view, const std::optional<std::string>&> ids[] = {
        {facebook, identity.appFacebookId},
        {googlePlay, identity.googlePlayId},
        {gameCenter, identity.gameCenterId},
        {apple, identity.appleId}};
    for (const auto& [service, id] : ids)
        if (id)
            if (const auto userId = FindAccount(call, service, *id)) return *userId;
    return {};
}

// --- Names

// Whether an account may have a name; an empty id stands for one that does not exist yet.
bool IsAvailable(Call& call, std::string_view name, std::string_view userId) {
    return name.size() >= 3 && Call::IsPlain(name, 15, "_-") &&
           !call.database.Find<int>("SELECT 1 FROM users WHERE username = ? AND id <> ?", name, userId);
}

std::string SuggestUsername(Call& call) {
    constexpr std::string_view first[] = {"Dusty", "Muddy", "Rapid", "Lucky",  "Loud",
                                          "Brave", "Rusty", "Wild",  "Flying", "Sandy"};
    constexpr std::string_view second[] = {"Rider",  "Wheel", "Piston", "Fender",  "Gravel",
                                           "Jumper", "Spoke", "Clutch", "Throttle"};
    Engine::Random random(static_cast<uint64_t>(call.now));
    const auto pick = [&](const auto& words) {
        return std::string(words[random.Int(0, static_cast<int>(std::size(words)))]);
    };
    for (int most = 1000;; most += 1000) {
        const std::string name = pick(first) + pick(second) + std::to_string(random.Int(1, most));
        if (IsAvailable(call, name, "")) return name;
    }
}

// The country in the settings of this machine, such as SE in "sv_SE.UTF-8": the server stands beside its
// players.
std::string CountryOfMachine() {
    for (const char* name : {"LC_ALL", "LANG"}) {
        const char* setting = std::getenv(name);
        const std::string_view locale = setting ? setting : "";
        if (const size_t bar = locale.find('_'); bar != locale.npos && locale.size() >= bar + 3)
            return std::string(locale.substr(bar + 1, 2));
    }
    return {};
}

// --- Pictures

void SetAvatar(Call& call, const std::optional<std::string>& blobKey) {
    call.database.Run("UPDATE users SET avatarKey = ? WHERE id = ?", blobKey, call.userId);
}

}  // namespace

Authentication SignIn(Call& call, const std::string& password, bool adoptsUnknownAccounts) {
    const auto level =
        call.database.Find<Authentication>("SELECT authentication FROM users WHERE id = ?", call.userId);
    if (!level && adoptsUnknownAccounts && !password.empty() && Call::IsPlain(call.userId)) {
        AddUser(call, call.userId);
        AddPassword(call, call.userId, password);
        return Authentication::User;
    }
    const std::string hash = Secrets::HashOf(password);
    bool isRight = false;
    for (const std::string& known :
         call.database.Select<std::string>("SELECT hash FROM passwords WHERE userId = ?", call.userId))
        isRight |= Secrets::AreEqual(hash, known);
    if (!isRight) throw Refusal(ResponseStatus::INVALID_CREDENTIALS, "The account or its password is wrong");
    return *level;
}

void AddAccountOperations(Operations& operations) {
    operations.Add<LoginGuest>(
        For::Everybody, [](Call& call, const auto&, auto& answer) { LogIn(call, AddUser(call), answer); });

    if (operations.trustsClients) {
        operations.Add<LoginGooglePlay>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
            LogInFrom(call, googlePlay, request.playerId, answer);
            answer.name = request.name;
        });
        operations.Add<LoginGameCenter>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
            LogInFrom(call, gameCenter, request.playerId, answer);
            answer.name = request.name;
        });
        operations.Add<LoginFacebook>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
            LogInFrom(call, facebook, request.appFacebookId, answer);
        });
        operations.Add<LoginApple>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
            LogInFrom(call, apple, request.appleId, answer);
        });
    }

    operations.Add<IsConnected>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
        const std::string userId = FindAccount(call, request);
        const auto username = call.database.Find<std::string>(
            "SELECT username FROM users WHERE id = ? AND username IS NOT NULL", userId);
        if (!username) return;
        answer.userId = userId;
        answer.userName = *username;
    });

    operations.Add<IsUsernameAvailable>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
        answer.available = IsAvailable(call, request.username,
                                       request.loginMethod ? FindAccount(call, *request.loginMethod) : "");
    });

    operations.Add<UpdateUser>(For::Players, [](Call& call, const auto& request, auto&) {
        if (!IsAvailable(call, request.username, call.userId))
            throw Refusal(ResponseStatus::FAILED, "This name is not available");
        call.database.Run("UPDATE users SET username = ? WHERE id = ?", request.username, call.userId);
    });

    operations.Add<GetUsernameSuggestion>(For::Everybody, [](Call& call, const auto&, auto& answer) {
        answer.username = SuggestUsername(call);
    });

    operations.Add<Qrux::GetUser>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
        const auto user = call.database.Find<std::string, std::string, Authentication>(
            "SELECT username, avatarKey, authentication FROM users WHERE id = ?", request.userId);
        if (!user) throw Refusal(ResponseStatus::FAILED, "There is no such player");
        const auto& [username, avatarKey, level] = *user;
        answer.user = call.ListUser(request.userId, username, avatarKey, level);
    });

    operations.Add<GetCountryCode>(
        For::Everybody, [](Call&, const auto&, auto& answer) { answer.countryCode = CountryOfMachine(); });

    operations.Add<GetServerTime>(For::Everybody, [](Call&, const auto&, auto&) {});

    operations.Add<GetBlob>(For::Everybody, [](Call& call, const auto& request) {
        const auto blob =
            call.database.Find<std::string>("SELECT data FROM blobs WHERE key = ?", request.blobKey);
        if (!blob) throw Refusal(ResponseStatus::FAILED, "There is no such file");
        return *blob;
    });

    operations.Add<GetAvatar>(For::Everybody, [](Call& call, const auto& request, auto& answer) {
        const auto key =
            call.database.Find<std::string>("SELECT avatarKey FROM users WHERE id = ?", request.userId);
        if (!key) throw Refusal(ResponseStatus::FAILED, "There is no such player");
        answer.hasChosenAvatar = !key->empty();
        answer.imageUrl = call.AvatarUrl(*key);
    });

    operations.Add<UploadAvatar>(For::Players, [](Call& call, const auto& request, auto& answer) {
        ClearAvatar::Request clearing;  // comes to the same path
        clearing.clearAvatar = false;
        Engine::Json::Read(call.data, clearing);
        if (clearing.clearAvatar) return SetAvatar(call, std::nullopt);
        if (!request.uploaded) return call.AskForFiles(answer);

        const std::string& picture = call.File("blob");
        if (!picture.starts_with("\x89PNG\r\n\x1A\n") || picture.size() > 2'000'000)
            throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The picture is no PNG file or is too large");
        SetAvatar(call, call.AddBlob(picture));
    });
}

}  // namespace BackEnd
