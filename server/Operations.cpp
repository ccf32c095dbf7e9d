/*
 * Answers what game clients ask: finds the handler for a path, makes sure who is asking, and runs
 * the work on the database. The constructor fills the handlers through the Add functions. Answer
 * then keeps a fixed order, from path and rights over sign-in to files and parameters, and only
 * then enters storage.Change or storage.Read. Refusals and errors travel as exceptions, which
 * Answer turns into a JSON failure for the client.
 */
#include "server/Operations.h"

#include "engine/core/Log.h"
#include "engine/data/JsonText.h"
#include "game/backend/RequestParameters.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

namespace BackEnd {

using namespace ZarvoNet;

namespace {

// Clients take JSON for a failure when they download it.
void RefuseJson(const ZNFile& file) {
    // Here the parse error is the good case: only a file that can be read as JSON gets to the
    // refusal.
    try {
        Engine::Json::Read<std::optional<Engine::JsonText>>(file.data);
    } catch (const Engine::Json::ParseError&) {
        return;
    }
    throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The file is of the wrong kind");
}

// What a database holds, in bytes. Each change shows at once, also before it is certain.
int64_t SizeOf(Database& database) {
    // Free pages do not count, though the file keeps them: 1,000 pages of 4,096 bytes with 200
    // free make 3,276,800. Deleting can thus lower the number at once.
    return *database.Find<int64_t>(
        "SELECT (page_count - freelist_count) * page_size FROM pragma_page_count, pragma_freelist_count, "
        "pragma_page_size");
}

// As players know somebody, if he has a name.
std::string NameOf(Storage& storage, const std::string& userId) {
    std::string name;
    try {
        const auto find = [&](Database& database) {
            return database.Find<std::string>("SELECT username FROM users WHERE id = ?", userId);
        };
        name = storage.Read(find).value_or("");
    } catch (const std::exception&) {
        // Whoever waits for an answer gets one also when the database fails.
    }
    return name.empty() ? userId : name;
}

}  // namespace

Operations::Operations(Storage& usedStorage, std::filesystem::path usedFolder)
    : storage(usedStorage), folder(std::move(usedFolder)) {
    try {
        // Only a lack of room is put up with; any other exception leaves the constructor.
        AddShippedLevels(storage);
    } catch (const Database::NoRoom&) {
        // Those that it has will do, until there is room.
    }
    AddAccountOperations(*this, folder);
    AddTrackOperations(*this);
    AddPlayerDataOperations(*this);
    AddHighscoreOperations(*this);
    AddVersusOperations(*this);
    AddEventOperations(*this);
    AddServiceOperations(*this, folder);
    AddCommunityOperations(*this);
    AddFeedOperations(*this);
    AddLadderOperations(*this);
    AddTournamentOperations(*this);
}

std::string Operations::Answer(const std::string& path, std::string_view envelope, std::string address,
                               std::vector<ZNFile> files, const Client& client) const {
    // An owner whose request may not change anything counts as a stranger: he reaches no operation
    // for own clients, and no account is adopted for him.
    const bool isTrusted = client.isOwner && client.mayChange;
    std::string player;  // once it is known that it is he
    const auto refuse = [&](ResponseStatus status, const std::string& why) {
        return Refuse(client, path, player, status, why);
    };
    try {
        const auto found = handlers.find(path);
        // An operation for own clients is refused in the same words as an unknown path, so the
        // answer does not tell others that it exists.
        if (found == handlers.end() || (found->second.whom == For::OwnClients && !isTrusted))
            throw Refusal(ResponseStatus::FAILED, "Not supported");
        const Handler& handler = found->second;
        if (handler.canChange && !client.mayChange)
            throw Refusal(ResponseStatus::FAILED, "This takes a POST");
        // Nothing is done for anybody before it is known who he is, and that he may ask for it.
        const auto parameters = Engine::Json::Read<RequestParameters>(envelope);
        const std::string userId = parameters.userId.value_or(""),
                          password = parameters.password.value_or("");
        // Has to come before SignIn, which then looks for the account that this adopts.
        if (parameters.userId && isTrusted) AdoptAccount(storage, userId, password);
        const auto signIn = [&](Database& database) { return SignIn(database, userId, password); };
        const Authentication level = parameters.userId ? storage.Read(signIn) : Authentication();
        // Set only after SignIn has returned. A refusal before that is logged with the address,
        // not with the name that somebody claims.
        player = userId;
        // Relies on the order of For: whatever stands from Players on needs a user.
        if (handler.whom >= For::Players && userId.empty())
            throw Refusal(ResponseStatus::INVALID_CREDENTIALS, "Please sign in first");
        if (handler.whom == For::Moderators && level == Authentication::User)
            throw Refusal(ResponseStatus::FAILED, "Only moderators may do this");

        std::ranges::for_each(files, RefuseJson);
        // Reads parameters and files before the database is entered, so that long work on an
        // upload does not hold up a change. What comes back needs only the Call.
        const Work work = handler.read(parameters.data.text, files);
        const auto answer = [&](Database& database) {
            Call call{.database = database,
                      .now = now(),
                      .address = address,
                      .path = path,
                      .folder = folder,
                      .files = files,
                      .client = client.address,
                      .allowances = allowances,
                      .isTrusted = isTrusted,
                      .userId = userId,
                      .level = level};
            if (!handler.canChange) return work(call);
            // The growth is measured inside the change, so that whatever TakeFrom raises passes
            // through storage.Change and not after it. Work that frees more than it adds gives a
            // negative number.
            const int64_t sizeBefore = SizeOf(database);
            std::string result = work(call);
            call.TakeFrom(allowances.database, SizeOf(database) - sizeBefore);
            return result;
        };
        std::string result = handler.canChange ? storage.Change(answer) : storage.Read(answer);
        // Reads wait here too: changes show before they are certain, so an answer may rest on
        // somebody else's that is not yet.
        storage.Sync();
        return result;
    } catch (const Refusal& refusal) {
        return refuse(refusal.status, refusal.what());
    } catch (const Engine::FormatError& error) {
        return refuse(ResponseStatus::WRONG_PARAMETERS, error.what());
    } catch (const Database::NoRoom&) {
        return refuse(ResponseStatus::INVALID_RESPONSE, "The server has no room left");
    } catch (const std::exception& error) {
        // The details go to the log alone, and the client gets a general text. This handler must
        // stay last, as it takes everything derived from std::exception.
        Engine::Log::Error("The server cannot answer " + path + ": " + error.what());
        return Failure(ResponseStatus::INVALID_RESPONSE, "The server has a problem");
    }
}

std::string Operations::Failure(ResponseStatus status, std::string_view message) const {
    RequestFailure failure;
    failure.serverTime = now();
    failure.status = status;
    failure.errorMessage = message;
    return Engine::Json::Write(failure, Engine::Json::Dialect::Wire);
}

std::string Operations::Refuse(const Client& client, const std::string& path, const std::string& userId,
                               ResponseStatus status, const std::string& why) const {
    constexpr size_t longestLine = 300;
    // The path is checked first, so that unknown ones use up nothing of the address's allowance.
    // Without allowance only the log line is left out; the client gets his failure all the same.
    if (Knows(path) && allowances.refusals.Take({{}, client.address}, 1, now())) {
        std::string line = "Refused " + path + " to " +
                           (userId.empty() ? client.address : NameOf(storage, userId)) + ": " + why;
        // Cuts long lines, while std::min keeps short ones from being filled up. Below, byte >= 0
        // spares the bytes of UTF-8 beyond ASCII, which are negative where char is signed.
        line.resize(std::min(line.size(), longestLine));
        // Who sends a text with line breaks writes no lines of his own.
        std::ranges::replace_if(
            line, [](char byte) { return byte >= 0 && byte < ' '; }, ' ');
        Engine::Log::Info(line);
    }
    return Failure(status, why);
}

int64_t Operations::now() const {
    return Utils::TimeUtil::ToServerMillis(clock.utcNow());
}

}  // namespace BackEnd
