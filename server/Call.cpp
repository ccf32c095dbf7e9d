/*
 * Holds the checks and lookups that handlers share while they answer a request. A check that fails
 * throws a Refusal with the status for the client, so the handler needs no test of its own; a
 * lookup that finds nothing returns none instead. Blobs are counted against the account in userId,
 * and allowances against the sender.
 */
#include "server/Call.h"

#include "engine/data/Unicode.h"
#include "game/foundation/Packing.h"
#include "game/levels/LevelDataFormat.h"
#include "server/GameData.h"
#include "server/Riders.h"
#include "server/Secrets.h"

#include <algorithm>

namespace BackEnd {

using ZarvoNet::Authentication;

namespace {

constexpr int64_t mostBytesOfPlayer = 200 << 20;  // runs and pictures, as they are stored

}  // namespace

const std::string& Call::File(std::string_view name) const {
    const auto file = std::ranges::find(files, name, &ZarvoNet::ZNFile::name);
    if (file == files.end() || file->data.empty())
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The file \"" + std::string(name) + "\" is missing");
    return file->data;
}

void Call::TakeFrom(Allowances& allowance, int64_t amount) const {
    const auto size = static_cast<double>(amount);
    // What is given back is passed on as a positive size: -5 returns 5.
    if (amount < 0) return allowance.GiveBack(sender(), -size, now);
    if (allowance.Take(sender(), size, now)) return;
    constexpr int64_t minute = 60'000;  // in milliseconds
    // Rounded up, so that the player does not come back too early: 150,000 ms are two and a half
    // minutes and become 3.
    const int64_t wait = allowance.WaitFor(sender(), size, now);
    const int64_t minutes = std::max<int64_t>((wait + minute - 1) / minute, 2);  // never "1 minutes"
    const std::string message =
        "So much has come from here that there must be a pause. Please try again in " +
        std::to_string(minutes) + " minutes.";
    throw Refusal(ResponseStatus::USER_MESSAGE, message);
}

std::string Call::AddBlob(std::string_view data) {
    const std::string key = Secrets::NewText();
    database.Run("INSERT INTO blobs (key, data, userId, size) VALUES (?, ?, ?, ?)", key, Bytes{data}, userId,
                 data.size());
    // The new row is in already, so the sum includes it, and the refusal relies on the insert
    // being undone. An aggregate yields a row even when nothing matches, so the result can be
    // dereferenced.
    if (*database.Find<int64_t>("SELECT total(size) FROM blobs WHERE userId = ?", userId) > mostBytesOfPlayer)
        throw Refusal(ResponseStatus::USER_MESSAGE, "You have stored as many runs as you may");
    return key;
}

std::optional<std::string> Call::FindBlob(std::string_view key) const {
    if (auto run = Riders::FindRun(key)) return run;
    const auto stored = database.Find<std::string>("SELECT data FROM blobs WHERE key = ?", key);
    return stored ? std::optional(Utils::Packing::Unpack(*stored)) : std::nullopt;
}

std::optional<std::string> Call::FindLevelFile(const std::string& levelId) const {
    auto file = database.Find<std::string>("SELECT file FROM levels WHERE id = ?", levelId);
    // An empty file marks a level of the game, whose content is written from GameData below. An
    // unknown id gives none.
    if (!file || !file->empty()) return file;
    return LevelDataFormat::Write(GameData::ReadLevel(levelId));
}

bool Call::IsPlain(std::string_view text, size_t longest, std::string_view marks) {
    return !text.empty() && text.size() <= longest && std::ranges::all_of(text, [&](char character) {
        return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
               (character >= '0' && character <= '9') || marks.find(character) != marks.npos;
    });
}

void Call::CheckText(std::string_view text, std::string_view what, size_t longest) {
    // A character of UTF-8 has at most four bytes, so with 100 characters allowed, anything above
    // 400 bytes is refused before the characters are counted.
    if (text.empty() || text.size() > 4 * longest || Engine::CountCharacters(text) > longest)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS,
                      std::string(what) + (text.empty() ? " is missing" : " is too long"));
}

void Call::CheckName(std::string_view name, size_t longest) {
    CheckText(name, "The name", longest);
    // Where char is signed, the bytes of letters beyond ASCII are negative; without the first
    // comparison, a name with an umlaut would be refused. Tabs and other control characters are
    // refused like line breaks.
    if (std::ranges::any_of(name, [](char byte) { return byte >= 0 && byte < ' '; }))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The name has more than one line");
}

void Call::CheckCount(size_t count, std::string_view what, size_t most) {
    if (count > most)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are too many " + std::string(what));
}

std::optional<User> Call::FindUser(const std::string& id) const {
    const auto user = database.Find<std::string, std::string, Authentication>(
        "SELECT username, avatarKey, authentication FROM users WHERE id = ?", id);
    if (!user) return {};
    const auto& [username, avatarKey, level] = *user;
    return User{id, username, AvatarUrl(avatarKey), level};
}

std::string Call::AvatarUrl(const std::string& avatarKey) const {
    return avatarKey.empty() ? "" : address + "avatars/" + avatarKey;
}

}  // namespace BackEnd
