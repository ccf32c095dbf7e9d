#include "game/graphics/RiderHeadAim.h"

#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/foundation/QuaternionExt.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(RiderHeadAim)

namespace {

// Degrees from right to up.
float HeadingOf(const Vector3& direction) {
    return glm::degrees(std::atan2(direction.y, direction.x));
}

}  // namespace

void RiderHeadAim::Init(const LevelData& level) {
    levelData = &level;
    const Quaternion toHead = glm::inverse(face->transform.rotation()) * object().transform.rotation();
    aim = {face, toHead * Vector3(1, 0, 0), toHead * Vector3(0, 1, 0)};
}

void RiderHeadAim::UpdateGraphics(const PlayerSnapshot& snapshot) {
    const float x = levelData->startLinePosition() + snapshot.rider.position.x + lookAheadX +
                    snapshot.rider.velocity.x * lookAheadVelocityFactor;
    const Vector3 eyes = face->transform.position();
    const Vector3 target(x, levelData->trackData.GetCachedElevation(x) + lookAheadY, eyes.z);

    const Vector3 upwards = neck->transform.up();
    const float neckHeading = HeadingOf(upwards);
    const float angle = Limit(DeltaAngle(HeadingOf(target - eyes), neckHeading));
    aim.Solve(eyes + QuaternionExt::RotateZ(neckHeading - angle) * Vector3(1, 0, 0), eyes + upwards);
}

// Beyond a limit the head stays there. The farther the target is behind the rider, the more his head comes
// back to the middle, so that it does not jump when the target passes behind him.
float RiderHeadAim::Limit(float angle) const {
    if (lookUpLimitAngle < angle && angle < lookDownLimitAngle) return angle;
    const float middle = (lookDownLimitAngle + lookUpLimitAngle) / 2;
    const float halfRange = (lookDownLimitAngle - lookUpLimitAngle) / 2;
    const float fromBehind = DeltaAngle(middle + 180, angle);
    const float back = std::max(halfRange - std::abs(fromBehind), 0.0f);
    return fromBehind < 0 ? lookDownLimitAngle - back : lookUpLimitAngle + back;
}
