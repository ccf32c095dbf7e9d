#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Promise.h"
#include "game/backend/Highscore.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class Replay;

/// The player's best time on each board. It is kept on the device with its run, and goes up to the server as
/// soon as that is there and no race is under way.
namespace ZarvoNet::HighscoreManager {

/// For whom a time counts: everybody, or the player's nation and region too.
enum class BoardSettings : int32_t { AllBoards, AllBoardsRanked, GlobalOnly };
BOOST_DESCRIBE_ENUM(BoardSettings, AllBoards, AllBoardsRanked, GlobalOnly)

struct LocalHighscore {
    Qrux::Highscore highscore;
    int64_t lastUpdated = 0;  ///< ticks of the server's clock
    BoardSettings boardSettings = BoardSettings::GlobalOnly;
    bool overwriteSlowerScore = true;
    bool overwriteFasterScore = false;
    // For race events: the board for the sum of several tracks, and the boards of those.
    std::optional<std::string> overallId;
    std::optional<std::vector<std::string>> overallSumIds;
    std::string declinedBy;  ///< who has said that he does not want it; see HighscoreManager.cpp

    ENGINE_DESCRIBE(LocalHighscore, (), highscore, lastUpdated, boardSettings, overwriteSlowerScore,
                    overwriteFasterScore, overallId, overallSumIds, declinedBy)
};

/// Hears the player's best time on a board once, when the server has told it; until then none, whenever it
/// could not.
using Listener = std::function<void(std::optional<double> bestTime)>;

/// Takes a finished run:
///
///     AddHighscore({.highscore = {{time}, levelId}}, &replay);
///
/// Settles when it is stored, or does not count because of an earlier one. Rejected when its replay cannot be
/// saved; the time is kept all the same.
Engine::Promise<> AddHighscore(LocalHighscore score, const Replay* replay = nullptr, Listener listener = {});
void RemoveHighscoreUpdateListener(const std::string& boardId);

/// Forgets the player's times on a board whose runs are not possible there. They were ridden before the track
/// got another shape, and would stand in the way of every new one. A time that another device has ridden
/// stays.
void KeepPossible(const std::string& boardId, const std::function<bool(const Replay&)>& isPossible);

/// Rejected when there is none.
Engine::Promise<LocalHighscore> LoadLocalHighscore(const std::string& boardId);
bool HasLocalHighscore(const std::string& boardId);
/// The fastest run that this device has of the player on a board. Rejected when there is none.
Engine::Promise<std::shared_ptr<Replay>> LoadLocalRun(Engine::Component& listener, std::string boardId);
/// Whether the server still has to hear of one.
bool HasUnsyncedScore(const std::string& boardId);

/// Offers all times to the server that it does not know.
void SyncNow();
/// The server may lack times of the player, so those with a run are offered again.
void TellAllAgain();

enum class LeaderboardFilter : int32_t { Global, Nation, Region, Friends };
struct LeaderboardRank {
    int64_t numberOfScores = 0;
    double time = 0;
    int64_t rank = 0;  ///< from 1
    Engine::DateTime lastUpdated;
};
/// Rejected always, as nobody can tell it yet: API::Qrux::GetLeaderboardRank does.
Engine::Promise<LeaderboardRank> GetRank(const std::string& boardId, LeaderboardFilter filter);

}  // namespace ZarvoNet::HighscoreManager
