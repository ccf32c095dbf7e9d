/*
 * Turns the state of a bike in each frame into calls to a watcher. A crash clears whatever is
 * under way; otherwise wheelies, flips and air time are checked one after the other. Each check
 * keeps its progress in a member that is 0 while nothing is under way, and sets it back when the
 * trick is complete.
 */
#include "game/simulation/TrickDetector.h"

#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/simulation/Bike.h"
#include "game/simulation/Gyro.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/PlayerSnapshot.h"
#include "game/simulation/TrickWatcher.h"

#include <algorithm>
#include <utility>

#include <glm/trigonometric.hpp>

using ZarvoNet::Qrux::UserData::Stats;

namespace {

/// Follows a bike that turns over, in degrees since it was upright. True when it is nearly round. A turn that
/// is too quick for the frames is not followed, and one that goes back is given up.
bool CheckForFlip(float& progress, float angle) {
    // Angles of 50, 120, 200 and 285 complete a flip. The next one, say 300, is too far ahead of
    // the cleared progress to be followed, so the same turn does not count twice.
    constexpr float upright = 45, tooQuick = 90, nearlyRound = 280;
    if (angle < upright || progress - angle > tooQuick)
        progress = 0;
    else if (angle > progress && angle - progress < tooQuick)
        progress = angle;
    if (progress <= nearlyRound) return false;
    progress = 0;
    return true;
}

}  // namespace

void TrickDetector::CheckForTricks(const PlayerPhysics& physics, const PlayerSnapshot& snapshot,
                                   float frameTime) {
    // The flag is set further down, so the frame that crosses the line is still told in full.
    if (hasCrossedFinishLine) return;
    watcher->BeforeTrickDetection();
    if (snapshot.hasCrossedFinishLine) {
        hasCrossedFinishLine = true;
        watcher->OnCrossFinishLine();
    }
    if (snapshot.isCrashing) {
        // Cleared without the calls for completion: a wheelie or a jump that ends in a crash is
        // not told as completed.
        backflipAngle = frontflipAngle = wheelieTime = nosieTime = airTime = 0;
        watcher->OnCrash();
    } else {
        CheckWheelies(physics, frameTime);
        CheckFlips(static_cast<float>(glm::degrees(physics.gyro->bikeAngle)));
        CheckAirTime(physics);
    }
    if (snapshot.lap != lastLap) {
        lastLap = snapshot.lap;
        watcher->OnLap(lastLap);
    }
    watcher->AfterTrickDetection();
}

void TrickDetector::CheckWheelies(const PlayerPhysics& physics, float frameTime) {
    const bool front = physics.bike->isFrontWheelInAir, rear = physics.bike->isRearWheelInAir;
    // While both wheels are in the air the time is kept but does not grow, so a wheelie goes on
    // after a hop. It is complete when the raised wheel comes down.
    const auto check = [&](float& time, bool isRaised, bool isOtherRaised, auto onGoing, auto onCompleted) {
        if (isRaised && !isOtherRaised) {
            time += frameTime;
            (watcher->*onGoing)(time, frameTime);
        } else if (!isRaised && time > 0) {
            (watcher->*onCompleted)(std::exchange(time, 0.0f));
        }
    };
    check(wheelieTime, front, rear, &TrickWatcher::OnWheelie, &TrickWatcher::OnWheelieCompleted);
    check(nosieTime, rear, front, &TrickWatcher::OnNosie, &TrickWatcher::OnNosieCompleted);
}

void TrickDetector::CheckFlips(float bikeAngle) {
    // Both measures are 360 for a level bike, so that riding begins no flip.
    const float back = bikeAngle >= 0 ? 360 - bikeAngle : -bikeAngle;
    // At -90 degrees back is 90 and front is 270. Going from -170 to 170, back runs on from 170 to
    // 190 without a jump.
    const float front = bikeAngle > 0 ? bikeAngle : bikeAngle + 360;
    Stats& stats = UserDataManager::Get<Stats>().data;
    if (CheckForFlip(backflipAngle, back)) {
        ++stats.backflips;
        watcher->OnBackflipCompleted();
    }
    if (CheckForFlip(frontflipAngle, front)) {
        ++stats.frontflips;
        watcher->OnFrontflipCompleted();
    }
}

void TrickDetector::CheckAirTime(const PlayerPhysics& physics) {
    const Bike& bike = *physics.bike;
    if (bike.isAirborne) {
        // airborneForTime is a running total, so 0.5 after 0.48 adds 0.02. Should it have started
        // again from a smaller value, nothing is added.
        const float added = std::max(0.0f, static_cast<float>(bike.airborneForTime) - airTime);
        airTime += added;
        watcher->OnAirTime(added);
    } else if (airTime > 0) {
        watcher->OnAirTimeCompleted(std::exchange(airTime, 0.0f));
    }
}
