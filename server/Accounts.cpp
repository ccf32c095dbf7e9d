/*
 * Answers the requests about accounts: signing in, names, pictures, files and deleting a player's
 * data. AddAccountOperations ties each handler to its request, with Change for those that write
 * and Read for the others. The logins lead through LogIn, which gives the device a new password of
 * its own, and SignIn later checks such a password against the stored hashes. A request that
 * cannot be met ends in a Refusal. AdoptAccount stands apart and brings in an account whose id and
 * password exist already.
 */
#include "game/backend/api/Accounts.h"

#include "engine/core/Random.h"
#include "game/backend/AvatarFile.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/api/Unsent.h"
#include "server/Board.h"
#include "server/Countries.h"
#include "server/Operations.h"
#include "server/PublishedLevels.h"
#include "server/Secrets.h"

#include <algorithm>
#include <memory>

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API;
using For = Operations::For;

// --- Logins

void AddPassword(Database& database, std::string_view userId, std::string_view password) {
    const std::string hash = Secrets::HashOf(password);
    database.Run("INSERT INTO passwords (userId, hash) VALUES (?, ?)", userId, Bytes{hash});
}

// An account may have many passwords: each device keeps the one that it got, and could not sign in again.
void LogIn(Call& call, const std::string& userId, LoginResponse& answer) {
    answer.userId = userId;
    // The password itself leaves in this answer only; the database keeps its hash, so it cannot be
    // told a second time.
    answer.password = Secrets::NewText(40);
    AddPassword(call.database, userId, answer.password);
    // The user must exist here, as the result is not checked. The callers have just added him or
    // got his id from the identities.
    const User user = *call.FindUser(userId);
    answer.username = user.username;
    answer.authentication = user.authentication;
}

// Without an id each call makes a new one. AdoptAccount passes the id that the account already
// has.
std::string AddUser(Database& database, const std::string& userId = Secrets::NewText()) {
    database.Run("INSERT INTO users (id) VALUES (?)", userId);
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
    // The first login from a service makes the account and links it. Later ones find the link and
    // come to the same account.
    if (!userId) {
        userId = AddUser(call.database);
        call.database.Run("INSERT INTO identities (service, id, userId) VALUES (?, ?, ?)", service, id,
                          *userId);
    }
    LogIn(call, *userId, answer);
}

// The account of an identity; empty when it has none.
std::string FindAccount(Call& call, const IsConnected::Request& identity) {
    // The order decides when an identity leads to several accounts: with Facebook linked to one
    // and Apple to another, the Facebook one is returned. The pairs refer to the request's own
    // fields, so they must not outlive it.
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
    // The account itself is left out of the search, so a player may ask for the name that he
    // already has. An empty id leaves nobody out.
    return name.size() >= 3 && Call::IsPlain(name, 15, "_-") &&
           !call.database.Find<int>("SELECT 1 FROM users WHERE username = ? AND id <> ?", name, userId);
}

std::string SuggestUsername(Call& call) {
    constexpr std::string_view first[] = {"Dusty", "Muddy", "Rapid", "Lucky",  "Loud",
                                          "Brave", "Rusty", "Wild",  "Flying", "Sandy"};
    constexpr std::string_view second[] = {"Rider",  "Wheel", "Piston", "Fender",  "Gravel",
                                           "Jumper", "Spoke", "Clutch", "Throttle"};
    // The sequence follows from the time of the call, so two calls at the same time are offered
    // the same name. Nothing is reserved; SetUsername checks again.
    Engine::Random random(static_cast<uint64_t>(call.now));
    const auto pick = [&](const auto& words) {
        return std::string(words[random.Int(0, static_cast<int>(std::size(words)))]);
    };
    // There are 10 times 9 pairs of words, so the number does most of the work. Its range grows by
    // 1000 after each name that is refused, which makes the next hit more likely. The loop ends
    // only with a free name.
    for (int most = 1000;; most += 1000) {
        const std::string name = pick(first) + pick(second) + std::to_string(random.Int(1, most));
        if (IsAvailable(call, name, "")) return name;
    }
}

// --- Pictures

// Changing one's picture and removing it come to the same path.
struct ChangeAvatar : UploadAvatar {
    struct Request : UploadRequest {
        bool clearAvatar = false;

        ENGINE_DESCRIBE(Request, (UploadRequest), clearAvatar)
    };
};

// No key writes NULL, and with that the player has no picture.
void SetAvatar(Call& call, const std::optional<std::string>& blobKey) {
    call.database.Run("UPDATE users SET avatarKey = ? WHERE id = ?", blobKey, call.userId);
}

// --- Operations

void LogInGuest(Call& call, const LoginGuest::Request&, LoginResponse& answer) {
    // A guest has no identity in any service, so the password in the answer is his one way back to
    // this account.
    LogIn(call, AddUser(call.database), answer);
}

void LogInGooglePlay(Call& call, const LoginGooglePlay::Request& request, LoginResponse& answer) {
    LogInFrom(call, googlePlay, request.playerId, answer);
    // The name is handed back as it came and is not stored. The username in the answer is the one
    // from the database.
    answer.name = request.name;
}

void LogInGameCenter(Call& call, const LoginGameCenter::Request& request, LoginResponse& answer) {
    LogInFrom(call, gameCenter, request.playerId, answer);
    answer.name = request.name;
}

void LogInFacebook(Call& call, const LoginFacebook::Request& request, LoginResponse& answer) {
    LogInFrom(call, facebook, request.appFacebookId, answer);
}

void LogInApple(Call& call, const LoginApple::Request& request, LoginResponse& answer) {
    LogInFrom(call, apple, request.appleId, answer);
}

// It refuses before it touches any data, so it can be registered as a mere reading operation.
void LogInTwitter(Call&, const LoginTwitter::Request&, LoginResponse&) {
    throw Refusal(ResponseStatus::INVALID_ACCESS_TOKEN, "This server cannot ask there who you are");
}

void FindNamedAccount(Call& call, const IsConnected::Request& identity, IsConnected::Response& answer) {
    // Without an account the id is empty, and the search below finds nobody. An account that has
    // no username yet is treated the same way, and the answer stays empty.
    const std::string userId = FindAccount(call, identity);
    const auto username = call.database.Find<std::string>(
        "SELECT username FROM users WHERE id = ? AND username IS NOT NULL", userId);
    if (!username) return;
    answer.userId = userId;
    answer.userName = *username;
}

void CheckUsername(Call& call, const IsUsernameAvailable::Request& request,
                   IsUsernameAvailable::Response& answer) {
    // Who names his login is asked about as the owner of that account, so his present name counts
    // as available to him.
    answer.available = IsAvailable(call, request.username,
                                   request.loginMethod ? FindAccount(call, *request.loginMethod) : "");
}

void SetUsername(Call& call, const UpdateUser::Request& request, UpdateUser::Response&) {
    // The name may have been taken since the client asked about it, so the earlier answer is not
    // relied on.
    if (!IsAvailable(call, request.username, call.userId))
        throw Refusal(ResponseStatus::FAILED, "This name is not available");
    call.database.Run("UPDATE users SET username = ? WHERE id = ?", request.username, call.userId);
}

void GiveUsername(Call& call, const GetUsernameSuggestion::Request&,
                  GetUsernameSuggestion::Response& answer) {
    answer.username = SuggestUsername(call);
}

void GiveUser(Call& call, const Qrux::GetUser::Request& request, Qrux::GetUser::Response& answer) {
    const auto user = call.FindUser(request.userId);
    if (!user) throw Refusal(ResponseStatus::FAILED, "There is no such player");
    answer.user = *user;
}

void GiveTime(Call&, const GetServerTime::Request&, GetServerTime::Response&) {}  // every answer has it

std::string GiveBlob(Call& call, const GetBlob::Request& request) {
    auto blob = call.FindBlob(request.blobKey);
    // A key may belong to a stored blob or to a file of a level. The blobs are asked first, so
    // they win if both know the key.
    if (!blob) blob = call.FindLevelFile(request.blobKey);
    if (!blob) throw Refusal(ResponseStatus::FAILED, "There is no such file");
    return *blob;
}

void FindAvatar(Call& call, const GetAvatar::Request& request, GetAvatar::Response& answer) {
    const auto user = call.FindUser(request.userId);
    if (!user) throw Refusal(ResponseStatus::FAILED, "There is no such player");
    answer.imageUrl = user->avatarUrl;
    // No address means that he has not chosen a picture, and the client can tell this from a
    // failure, which is a Refusal.
    answer.hasChosenAvatar = !answer.imageUrl.empty();
}

void StoreAvatar(Call& call, const ChangeAvatar::Request& request, ChangeAvatar::Response& answer) {
    // Removing needs no file, so it comes first. A request without its file is answered with a
    // demand for it, and the picture is looked at only when it has arrived. It is checked before
    // AddBlob, so a refused one leaves nothing behind.
    if (request.clearAvatar) return SetAvatar(call, std::nullopt);
    if (!request.uploaded) return call.AskForFiles(answer);
    const std::string& picture = call.File("blob");
    if (!ZarvoNet::AvatarFile::IsPossible(picture))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The picture is no PNG file or is too large");
    SetAvatar(call, call.AddBlob(picture));
}

// --- The end of it all

// What the player got for his deeds is gone, so he may do them again; but a gear bag stays open. Devices that
// were away hear of it by the time.
void EmptyWallet(Call& call) {
    using Wallet = Qrux::SynchronizeWallet;
    // A table's name cannot be bound as a parameter, so it is joined into the text. It comes from
    // this fixed list and not from the request.
    for (const char* table : {"counters", "counted"})
        call.database.Run("DELETE FROM " + std::string(table) + " WHERE userId = ?", call.userId);
    // GLOB takes the underscore as it is, where LIKE would let it stand for any character. A deed
    // named "gear_bag_7" therefore stays, and so do those that begin with runMark.
    call.database.Run("DELETE FROM deeds WHERE userId = ? AND name NOT GLOB ? AND name NOT GLOB 'gear_bag_*'",
                      call.userId, std::string(Wallet::Deed::runMark) + '*');
    const auto modified =
        call.database.Find<int64_t>("SELECT modified FROM wallets WHERE userId = ?", call.userId);
    // The new time must be later than the last change, or a device could take the emptying for old
    // news. With now at 1000 and modified at 1005 it becomes 1006; without a wallet it is simply
    // now.
    const int64_t time = std::max(call.now, modified.value_or(0) + 1);
    call.database.Run("INSERT INTO deeds (userId, name, number) VALUES (?, ?, ?)", call.userId,
                      Wallet::emptying, time);
    call.database.Run("INSERT OR REPLACE INTO wallets (userId, modified) VALUES (?, ?)", call.userId, time);
}

// The sessions of events stay used, and matches stay for the other side.
void DeleteAll(Call& call, const Qrux::DeleteAllGameData::Request&, Qrux::DeleteAllGameData::Response&) {
    // The list of boards is read from the scores, and each time is then taken off through Board,
    // which knows the board as a whole. This is why scores is not among the tables below.
    for (const std::string& boardId :
         call.database.Select<std::string>("SELECT boardId FROM scores WHERE userId = ?", call.userId))
        Board(call.database, boardId).RemoveTime(call.userId);
    PublishedLevels::RemoveOwn(call);
    EmptyWallet(call);
    for (const char* table : {"fields", "drafts", "levelPlayers", "attemptCounters", "ratings", "ladderRuns",
                              "versusPlayers", "tournamentPlayers", "tournamentQueue"})
        call.database.Run("DELETE FROM " + std::string(table) + " WHERE userId = ?", call.userId);
    // This row tells the player's other devices of the deletion. It must come after the loop,
    // which empties fields and would take it away too.
    call.database.Run(
        "INSERT INTO fields (userId, id, value, isPublic, timestamp, arrival) VALUES (?, ?, '', 0, ?, ?)",
        call.userId, Qrux::GetUserDataUpdates::deletion, call.now, call.now);
}

}  // namespace

void AdoptAccount(Storage& storage, const std::string& userId, const std::string& password) {
    if (password.empty() || !Call::IsPlain(userId)) return;
    const auto isKnown = [&](Database& database) {
        // The question is asked twice: first by reading alone, which is enough for a known
        // account, and again inside the change, because another call may have added the account in
        // between. A known account is left as it is, and the given password is not added to it.
        return database.Find<int>("SELECT 1 FROM users WHERE id = ?", userId).has_value();
    };
    if (storage.Read(isKnown)) return;
    storage.Change([&](Database& database) {
        if (isKnown(database)) return;
        AddUser(database, userId);
        AddPassword(database, userId, password);
    });
}

Authentication SignIn(Database& database, const std::string& userId, const std::string& password) {
    const std::string hash = Secrets::HashOf(password);
    bool isRight = false;
    // An account has one hash for each login, and any of them will do. The loop goes through them
    // all and does not stop at the first match.
    for (const std::string& known :
         database.Select<std::string>("SELECT hash FROM passwords WHERE userId = ?", userId))
        isRight |= Secrets::AreEqual(hash, known);
    const auto level = database.Find<Authentication>("SELECT authentication FROM users WHERE id = ?", userId);
    // An unknown account and a wrong password get the same answer, so it does not tell which of
    // the two it was.
    if (!isRight || !level)
        throw Refusal(ResponseStatus::INVALID_CREDENTIALS, "The account or its password is wrong");
    return *level;
}

void AddAccountOperations(Operations& operations, const std::filesystem::path& folder) {
    operations.Change<LoginGuest>(For::Everybody, LogInGuest);
    operations.Change<LoginGooglePlay>(For::OwnClients, LogInGooglePlay);
    operations.Change<LoginGameCenter>(For::OwnClients, LogInGameCenter);
    operations.Change<LoginFacebook>(For::OwnClients, LogInFacebook);
    operations.Change<LoginApple>(For::OwnClients, LogInApple);
    operations.Read<LoginTwitter>(For::Everybody, LogInTwitter);
    operations.Read<IsConnected>(For::Everybody, FindNamedAccount);
    operations.Read<IsUsernameAvailable>(For::Everybody, CheckUsername);
    operations.Change<UpdateUser>(For::Players, SetUsername);
    operations.Read<GetUsernameSuggestion>(For::Everybody, GiveUsername);
    operations.Read<Qrux::GetUser>(For::Everybody, GiveUser);
    // The table of countries is read once, at registration. The handler shares it through a
    // pointer, so copying the handler does not copy the table.
    operations.Read<GetCountryCode>(
        For::Everybody, [countries = std::make_shared<const Countries>(folder / "countries.csv")](
                            Call& call, const GetCountryCode::Request&, GetCountryCode::Response& answer) {
            answer.publicIpAddress = call.client;
            answer.countryCode = countries->Find(call.client);
        });
    operations.Read<GetServerTime>(For::Everybody, GiveTime);
    operations.Read<GetBlob>(For::Everybody, GiveBlob);
    operations.Read<GetAvatar>(For::Everybody, FindAvatar);
    operations.Change<ChangeAvatar>(For::Players, StoreAvatar);
    // This empties the wallet and nothing else. DeleteAll does the same as one step among several.
    operations.Change<Qrux::DeleteWallet>(
        For::Players, [](Call& call, const Qrux::DeleteWallet::Request&, Qrux::DeleteWallet::Response&) {
            EmptyWallet(call);
        });
    operations.Change<Qrux::DeleteAllGameData>(For::Players, DeleteAll);
}

}  // namespace BackEnd
