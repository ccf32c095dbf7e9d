/*
 * Works out the figures of one side of a versus match: the time allowed, where a developer's
 * setting goes before the release value, the trophies afterwards, and which side was faster.
 */
#include "game/backend/Challenge.h"

#include <algorithm>

namespace {

constexpr int releaseSeconds = 120;
constexpr int releaseTutorialSeconds = 60;

}  // namespace

int Challenge::defaultChallengeSeconds() {
    return *debugChallengeSeconds != 0 ? *debugChallengeSeconds : releaseSeconds;
}

int Challenge::defaultTutorialChallengeSeconds() {
    return *debugTutorialChallengeSeconds != 0 ? *debugTutorialChallengeSeconds : releaseTutorialSeconds;
}

bool Challenge::isDebuggingChallengeSeconds() {
    // Compares the resulting time, so a setting of 120 does not count as debugging.
    return defaultChallengeSeconds() != releaseSeconds;
}

bool Challenge::isDebuggingTutorialChallengeSeconds() {
    return defaultTutorialChallengeSeconds() != releaseTutorialSeconds;
}

int Challenge::trophiesAfterChallenge() const {
    // Trophies never fall below zero: 5 before and -8 from the match leave 0.
    return std::max(trophiesBeforeChallenge + trophiesWonOrLost, 0);
}

int Challenge::CompareTo(const Challenge& other) const {
    // Two sides without a finish are equal as well, which makes a draw; below, a side that
    // finished beats one that did not.
    if (finishTime == other.finishTime) return 0;
    if (!finishTime || !other.finishTime) return finishTime ? -1 : 1;
    return *finishTime < *other.finishTime ? -1 : 1;
}

std::string Challenge::GetTrophiesWonOrLostText(bool wonOrDraw) const {
    const bool isGain = trophiesWonOrLost > 0 || (trophiesWonOrLost == 0 && wonOrDraw);
    // to_string brings the minus of a loss itself. Only 0 needs one added: "+0" after a win or
    // draw, "-0" after a defeat.
    return (isGain ? "+" : trophiesWonOrLost == 0 ? "-" : "") + std::to_string(trophiesWonOrLost);
}
