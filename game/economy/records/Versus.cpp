/*
 * Keeps the current versus match as ids, together with the sides that these ids name. OnLoad drops
 * sides that no longer fit their ids, the isCurrent checks tell which ones are then lacking, and
 * FetchChallenges asks the server for those. SetChallenge is where a match is replaced: it writes
 * ids and sides together and saves. Clearing is the same call with an empty match, and
 * FetchChallenges does so when a side turns out to be gone.
 */
#include "game/economy/records/Versus.h"

#include "game/backend/UserDataManager.h"
#include "game/backend/api/Versus.h"

using Engine::Promise;
using ZarvoNet::API::Qrux::Versus::PollChallenge;
using ZarvoNet::API::Qrux::Versus::StartBotChallenge;

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Versus>();

namespace {

constexpr size_t maxLastPlayedTracks = 5;

MyUserData<Versus>& mine() {
    return UserDataManager::Get<Versus>();
}

// An empty id names no side, so there is nothing to fetch and it counts as here.
bool IsHere(const std::string& id, const std::optional<Challenge>& challenge) {
    return id.empty() || (challenge && challenge->id == id);
}

// Gives none when the server says that there is no such challenge.
Promise<std::optional<Challenge>> Poll(Engine::Component& listener, std::string id) {
    try {
        const auto request = PollChallenge::SendRequest(listener, {.challengeId = id});
        const auto answer = co_await request;
        // An answer with an empty id also means that there is no such challenge.
        if (!answer.challenge.id.empty()) co_return answer.challenge;
    } catch (const Engine::Rejection& rejection) {
        // Who has a problem, or does not know the player, has said nothing about the match.
        const auto* answer = rejection.failure.As<RequestFailure>();
        // Other failures are passed on, because giving none would make FetchChallenges clear a
        // match that may still exist.
        if (!answer || !answer->isRefusal() || answer->status != Quorvex::Net::ResponseStatus::FAILED) throw;
    }
    co_return std::nullopt;
}

}  // namespace

void Versus::OnLoad() {
    const auto forget = [](auto& side, const auto& id) {
        // A side that still fits its id stays, and need not be fetched again.
        if (side && side->id != id) side.reset();
    };
    forget(currentChallenge, currentChallengeId);
    forget(currentOpponentChallenge, currentOpponentChallengeId);
    forget(currentBotChallenge, currentBotChallengeId);
}

bool Versus::isCurrentChallengeUpdated() const {
    return IsHere(currentChallengeId, currentChallenge);
}

bool Versus::isCurrentOpponentChallengeUpdated() const {
    return IsHere(currentOpponentChallengeId, currentOpponentChallenge);
}

bool Versus::isCurrentBotChallengeUpdated() const {
    // Ids of 0 or below stand for no bot.
    return currentBotChallengeId <= 0 ||
           (currentBotChallenge && currentBotChallenge->id == currentBotChallengeId);
}

void Versus::SetChallenge(Match match) {
    Versus& versus = mine().data;
    // Gives the default id for a side that is missing: an empty string, or 0 for a bot. The ids
    // must be read before the sides are moved away below.
    const auto idOf = [](const auto& side) { return side ? side->id : decltype(side->id)(); };
    versus.currentChallengeId = idOf(match.challenge);
    versus.currentOpponentChallengeId = idOf(match.opponentChallenge);
    versus.currentBotChallengeId = idOf(match.botChallenge);
    versus.isRacingBot = match.botChallenge.has_value();
    versus.currentChallenge = std::move(match.challenge);
    versus.currentOpponentChallenge = std::move(match.opponentChallenge);
    versus.currentBotChallenge = std::move(match.botChallenge);
    versus.currentOpponentUserId = std::move(match.opponentUserId);
    versus.currentLevelId = std::move(match.levelId);
    versus.currentOpponentUsername = std::move(match.opponentUsername);

    auto& played = versus.lastPlayedTracks;
    const std::string& track = versus.currentLevelId;
    // Only a repeat of the latest track is left out. After a, b, c, d, e, a match on f gives f, a,
    // b, c, d, while one on b would give b, a, b, c, d. A cleared match has no track and leaves
    // the list alone.
    if (!track.empty() && (played.empty() || played.front() != track)) {
        played.insert(played.begin(), track);
        if (played.size() > maxLastPlayedTracks) played.resize(maxLastPlayedTracks);
    }
    mine().Save();
}

Promise<> Versus::FetchChallenges(Engine::Component& listener) {
    const Versus& versus = mine().data;
    using Side = std::optional<Challenge> Versus::*;
    // Pairs each request with the field that its answer belongs in. The requests are all made
    // before the first answer is awaited.
    std::vector<std::pair<Side, Promise<std::optional<Challenge>>>> polls;
    if (!versus.isCurrentChallengeUpdated())
        polls.emplace_back(&Versus::currentChallenge, Poll(listener, versus.currentChallengeId));
    if (!versus.isCurrentOpponentChallengeUpdated())
        polls.emplace_back(&Versus::currentOpponentChallenge,
                           Poll(listener, versus.currentOpponentChallengeId));
    const std::string matchId = versus.currentChallengeId;
    // A match against a bot has no opponent id, so its opponent side counts as here and only the
    // bot is lacking.
    const bool needsBot =
        versus.isCurrentOpponentChallengeUpdated() && !versus.isCurrentBotChallengeUpdated();
    std::optional<Promise<StartBotChallenge::Response>> bot;
    if (needsBot)
        bot = StartBotChallenge::SendRequest(listener,
                                             {.botId = versus.currentBotChallengeId,
                                              .challengeSeconds = Challenge::defaultChallengeSeconds()});
    for (const auto& [side, poll] : polls) {
        const std::optional<Challenge> challenge = co_await poll;
        // One side that is gone ends the whole match; the remaining answers are not looked at.
        if (!challenge) co_return ClearChallenge();
        // Nothing is saved here, since the file keeps the ids alone and these have not changed.
        mine().data.*side = challenge;
    }
    if (!bot) co_return;
    const StartBotChallenge::Response answer = co_await *bot;
    if (answer.canceled) co_return ClearChallenge();
    mine().data.currentBotChallenge = answer.botChallenge;
    // A bot match gets an empty opponent side beside the bot.
    mine().data.currentOpponentChallenge.emplace();
}

}  // namespace ZarvoNet::Qrux::UserData
