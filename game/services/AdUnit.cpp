/*
 * Keeps one kind of advertisement loaded and shows it on demand. Load fetches one, Update tries
 * again after a delay when that failed, and Show has the next one loaded as soon as the current
 * one was closed or could not be shown. The promise from Show settles with that outcome, or is
 * rejected through GiveUp.
 */
#include "game/services/AdUnit.h"

#include "engine/data/Format.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

namespace {

constexpr double shortestDelay = 300;  // seconds until what failed is tried again

}  // namespace

void AdUnit::Update(float seconds) {
    // Time is not counted during an attempt, so the delay runs from its failure.
    if (!needsDownloading || isTryingToDownload) return;
    timeSinceLastRetry += seconds;
    if (timeSinceLastRetry >= retryDelay) Load();
}

void AdUnit::Load() {
    Log::Info((isRewarded ? "LoadRewarded | " : "LoadInterstitial | ") + adUnitId);
    timeSinceLastRetry = 0;
    needsDownloading = isTryingToDownload = true;
    const Promise<> loaded = network.Load(adUnitId);
    loaded.Done(owner, [this] {
        needsDownloading = isTryingToDownload = false;
        retryAttempt = 0;
        retryDelay = 0;
    });
    loaded.Fail(owner, [this](const Failure&) {
        isTryingToDownload = false;
        // Two to the power of the attempts passes 300 at the ninth failure: after each of the
        // first eight it waits 300 seconds, then 512.
        retryDelay = static_cast<float>(std::max(std::pow(2, ++retryAttempt), shortestDelay));
    });
}

Promise<> AdUnit::Show(const std::string& placement) {
    const Deferred<> settled = shown.emplace();
    const Promise<bool> closed = network.Show(adUnitId, placement);
    closed.Done(owner, [this, settled](bool isEarned) {
        // Without a reward to earn, closing it is enough.
        if (isEarned || !isRewarded)
            settled.Resolve();
        else
            settled.Reject("It was closed before the reward was earned");
    });
    closed.Fail(owner, [settled](const Failure& failure) { settled.Reject(failure); });
    closed.Finally(owner, [this] { Load(); });
    return settled.promise();
}

void AdUnit::GiveUp() {
    if (shown) shown->Reject("It was given up");
}

std::string AdUnit::GetDebugString() const {
    return Format(
        "AdUnitId: {0}\nisReady: {1}\nneedsDownloading: {2}\nisTryingToDownload: {3}\n"
        "timeSinceLastRetry: {4}\nretryDelay: {5}\nretryAttempt: {6}\n",
        adUnitId, isReady(), needsDownloading, isTryingToDownload, timeSinceLastRetry, retryDelay,
        retryAttempt);
}
