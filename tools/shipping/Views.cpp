/*
 * Finds places where a track shows sky below the horizon, and flights whose landing is out of
 * sight. A driven race runs frame by frame on a very wide screen, with the sky in one glaring
 * colour; one frame in 40 is photographed and its stray sky pixels are counted. Each frame is also
 * recorded as a Moment, and after the ride the camera retraces these to measure blind flight,
 * because a landing is known only once it has happened.
 */
#include "tools/shipping/Views.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "game/levels/Level.h"
#include "game/race/RaceCamera.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"
#include "tools/DrivenRace.h"

#include <algorithm>

using namespace Engine;

namespace {

// 16 to 9 times 1.3125 is 21 to 9, also the shape of 420 by 180 pixels.
constexpr Rect widest{0, 0, 1.3125f, 1};  // shares of the usual screen: 21 to 9
constexpr int width = 420, height = 180;  // pixels
constexpr double longestRide = 90;        // seconds

// What is sky is easily told from all else.
void PaintSky(Level& level) {
    level.object().ForEach<Atmosphere>([](Atmosphere& air) {
        air.horizon = air.middle = air.zenith = {1, 0, 1, 1};
        air.sunGlow = 0;
    });
}

// Pixels of sky where the eye looks down.
int CountGaps(const Camera& camera) {
    constexpr float down = -0.06f;  // for each metre: it would meet level ground before the horizon
    const Image picture = camera.TakePicture(width, height);
    const Vector2 size(camera.pixelWidth(), camera.pixelHeight());
    int gaps = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const auto& [red, green, blue, opacity] = picture.At(x, y);
            // The painted sky is 255, 0, 255; the limits leave some play around that.
            if (green > 25 || red < 225 || blue < 225) continue;  // wet ground mirrors it, but darker
            // The middle of the pixel as a share of the picture, which need not have as many
            // pixels as the camera.
            const Vector2 share((static_cast<float>(x) + 0.5f) / width,
                                (static_cast<float>(y) + 0.5f) / height);
            const Vector3 way = camera.ScreenToRay(share * size).direction;
            // A ray with z 1 counts once its y is below -0.06, one with z 10 once it is below
            // -0.6.
            gaps += way.y < down * way.z;
        }
    return gaps;
}

// On the usual screen.
bool IsSeen(const Camera& camera, const Vector3& place) {
    const Vector3 seen = camera.WorldToViewport(place);
    // The camera shows 1.3125 times the usual width: a place at 0.1 comes to -0.025 and is out of
    // view, one at 0.12 is just within it.
    const float x = (seen.x - 0.5f) * widest.width + 0.5f;
    return x > 0 && x < 1 && seen.y > 0 && seen.y < 1;
}

struct Moment {
    Vector3 racer, ground;
    bool isFlying;
    Vector3 camera;
    Quaternion direction;
};

// The longest time, in seconds, in which neither the ground below him nor the next landing is in view, and
// where it ends.
std::pair<double, float> LongestBlindFlight(Camera& camera, const std::vector<Moment>& ride) {
    double longest = 0, blind = 0;
    float place = 0;
    for (size_t i = 0; i < ride.size(); ++i) {
        // The first moment from here on that is not in the air. If the ride ends in flight there
        // is none, and that flight does not count as blind.
        const auto landing = std::find_if(ride.begin() + static_cast<std::ptrdiff_t>(i), ride.end(),
                                          [](const Moment& moment) { return !moment.isFlying; });
        camera.object().transform.SetPosition(ride[i].camera);
        camera.object().transform.SetRotation(ride[i].direction);
        const bool sees = !ride[i].isFlying || landing == ride.end() || IsSeen(camera, ride[i].ground) ||
                          IsSeen(camera, landing->ground);
        // A single moment of sight starts the count anew.
        blind = sees ? 0 : blind + Clock::fixedStep;
        if (blind <= longest) continue;
        longest = blind;
        place = ride[i].racer.x;
    }
    return {longest, place};
}

}  // namespace

Faults FindBadViews(const ShippedTrack& track) {
    constexpr int stepsPerPicture = 40;
    constexpr double shortestFault = 0.1;  // seconds
    Application application;
    const TrackRace& race = StartDrivenRace(track.meta.id.c_str());
    Level& level = *race.gameCore.level;
    Camera& camera = *race.gameCore.raceCamera->object().Find<Camera>();
    camera.viewport = widest;
    camera.hasLensEffects = false;
    PaintSky(level);
    for (Player* racer : race.gameCore.players()) racer->SetShown(false);  // some are as bright
    const Player& player = *race.currentPlayer();
    std::vector<Moment> ride;
    Faults faults;
    // Goes on until he has both finished and stopped, or until the steps add up to the longest
    // ride.
    for (int step = 0; !player.hasStopped() || !player.hasCrossedFinishLine; ++step) {
        application.RunFrame();
        const Vector3 racer = player.centerOfMass();
        const Transform& eye = camera.object().transform;
        ride.push_back({racer,
                        {racer.x, level.GetCachedElevation(racer.x), 0},
                        !player.isRagdolling && player.physics->bike->isAirborne,
                        eye.position(),
                        eye.rotation()});
        if (step % stepsPerPicture == 0)
            if (const int found = CountGaps(camera))
                faults.push_back(
                    Format("one sees past the world at metre {0:F0}, in {1} pixels", racer.x, found));
        if (step > longestRide / Clock::fixedStep) break;
    }
    if (const auto [blind, place] = LongestBlindFlight(camera, ride); blind > shortestFault)
        faults.push_back(Format("one flies {0:F2} s blindly up to metre {1:F0}", blind, place));
    return faults;
}
