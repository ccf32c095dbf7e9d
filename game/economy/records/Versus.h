#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Promise.h"
#include "game/backend/BotChallenge.h"
#include "game/backend/Challenge.h"
#include "game/backend/IUserData.h"

#include <vector>

namespace ZarvoNet::Qrux::UserData {

/// The versus match that the player is in, and how far he has come in versus. The file keeps only the ids of
/// the match's two sides; FetchChallenges brings the sides themselves.
struct Versus : IUserData {
    std::string currentChallengeId;  ///< empty without a match
    std::string currentOpponentChallengeId;
    int64_t currentBotChallengeId = 0;  ///< 0 unless the computer plays the opponent
    std::string currentOpponentUserId;
    std::string currentLevelId;
    std::string currentOpponentUsername;
    bool isRacingBot = false;
    Engine::DateTime timerStartedDate;
    std::string ridingDevice;  ///< on which the player rides the match, or rode it last
    int trophies = 0;
    int tier = 0;
    std::vector<std::string> lastPlayedTracks;  ///< at most 5, the latest first

    // Not kept.
    std::optional<Challenge> currentChallenge;
    std::optional<Challenge> currentOpponentChallenge;
    std::optional<BotChallenge> currentBotChallenge;

    /// No other server knows the match, its bag or the trophies.
    static constexpr bool isOfAccount = true;
    /// The later match counts, as a whole. The server knows the trophies.
    static constexpr bool changesAsOne = true;
    void Join(const Versus&, const Versus&) {}

    /// Another device may have ended the match, or begun another one: its sides are no longer here.
    void OnLoad() override;
    /// The beginning of the match, so that a device which ends it late does not replace the next one. Its end
    /// is dated a second later: it counts more than what any device has saved during the match.
    std::optional<Engine::DateTime> since() const override {
        return timerStartedDate + Engine::TimeSpan::Seconds(currentChallengeId.empty() ? 1 : 0);
    }
    /// Whether the sides that the ids name are here.
    bool isCurrentChallengeUpdated() const;
    bool isCurrentOpponentChallengeUpdated() const;
    bool isCurrentBotChallengeUpdated() const;

    /// A match: the player's side, and an opponent that is a player or a bot.
    struct Match {
        std::optional<Challenge> challenge;
        std::optional<Challenge> opponentChallenge;
        std::optional<BotChallenge> botChallenge;
        std::string opponentUserId;
        std::string levelId;
        std::string opponentUsername;
    };
    // These change the player's own record and save it.
    static void SetChallenge(Match match);
    static void ClearChallenge() { SetChallenge({}); }
    /// Asks for the sides that are not here. A match that the server does not know any more is cleared.
    /// Rejected when there is no answer.
    static Engine::Promise<> FetchChallenges(Engine::Component& listener);

    ENGINE_DESCRIBE(Versus, (IUserData), currentChallengeId, currentOpponentChallengeId,
                    currentBotChallengeId, currentOpponentUserId, currentLevelId, currentOpponentUsername,
                    isRacingBot, timerStartedDate, ridingDevice, trophies, tier, lastPlayedTracks)
};

}  // namespace ZarvoNet::Qrux::UserData
