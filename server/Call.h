#pragma once

#include "game/backend/Authentication.h"
#include "game/backend/UploadRequest.h"
#include "game/backend/User.h"
#include "game/backend/ZNFile.h"
#include "server/Allowances.h"
#include "server/Database.h"

#include <stdexcept>
#include <vector>

namespace BackEnd {

using Quorvex::Net::ResponseStatus;

/// Raised by a handler that does not do what it was asked for. The client gets the status and the message,
/// and nothing has changed.
struct Refusal : std::runtime_error {
    Refusal(ResponseStatus why, const std::string& message) : std::runtime_error(message), status(why) {}

    ResponseStatus status;
};

/// A request while it is being answered: all that a handler has besides the operation's own fields.
struct Call {
    Database& database;
    int64_t now;                          ///< in milliseconds since 1970 UTC
    const std::string& address;           ///< of the server, as the client knows it: "http://127.0.0.1:8080/"
    const std::string& path;              ///< of the operation
    const std::filesystem::path& folder;  ///< for what is kept beside the database
    const std::vector<ZarvoNet::ZNFile>& files;
    const std::string& client;  ///< the address that it comes from
    AllAllowances& allowances;
    bool isTrusted;      ///< comes from a program of whoever runs the server: see Operations
    std::string userId;  ///< the account that asks; empty when nobody is signed in
    ZarvoNet::Authentication level{};

    /// Answers the first request of an upload: the files shall follow to the same operation. The client knows
    /// better than the server how to reach it.
    void AskForFiles(ZarvoNet::UploadResponse& answer) const { answer.uploadUrl = path; }
    /// A file of the second request. Refused is one that is missing or empty.
    const std::string& File(std::string_view name) const;

    /// Nobody for trusted programs, which have no bounds.
    Sender sender() const { return isTrusted ? Sender() : Sender{userId, client}; }
    /// Refuses more of something than he may still have. What is negative is given back.
    void TakeFrom(Allowances& allowance, int64_t amount) const;

    /// Keeps a file of the player and returns its key. It is deleted when neither a score nor a player has it
    /// any more. Refused when he has too much already.
    std::string AddBlob(std::string_view data);
    std::optional<std::string> FindBlob(std::string_view key) const;
    /// The file of a level of the game or of a player, as the game downloads it.
    std::optional<std::string> FindLevelFile(const std::string& levelId) const;

    /// Whether a text is not empty nor too long, and holds nothing but letters, digits and the given marks.
    static bool IsPlain(std::string_view text, size_t longest = 64, std::string_view marks = "");
    /// Refuses texts from outside that are empty or have too many characters, and names that have line
    /// breaks.
    static void CheckText(std::string_view text, std::string_view what, size_t longest = 100);
    static void CheckName(std::string_view name, size_t longest);
    /// Refuses lists that are too long.
    static void CheckCount(size_t count, std::string_view what, size_t most);

    /// A player as others see him; none when nobody has the id.
    std::optional<User> FindUser(const std::string& userId) const;
    std::string AvatarUrl(const std::string& avatarKey) const;
};

}  // namespace BackEnd
