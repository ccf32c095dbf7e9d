#pragma once

#include <string>

/// What the server is told about matches in the background, until it has heard it: nobody waits for it, and
/// nobody is told when it fails.
namespace VersusDeleter {

/// The player no longer looks for an opponent. A match that has started stays.
void CancelChallenge();
/// He looks for one again: a CancelChallenge that is still on its way is not repeated.
void Abort();

// A decided match can go. Without an id nothing happens.
void DeleteChallenge(const std::string& challengeId, const std::string& opponentChallengeId);
void DeleteBotChallenge(const std::string& challengeId);

}  // namespace VersusDeleter
