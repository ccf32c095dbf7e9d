// ./tool foresight LEVEL...: a good driver on the best bike races on each level. Tells how fast he is, for
// how many seconds the place where he will be is in view, and how large his bike is: a share of the picture's
// width. Both are told for the usual screen and for one that is 4 to 3.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "game/race/RaceCamera.h"
#include "tools/DrivenRace.h"
#include "tools/Tool.h"

#include <algorithm>
#include <cstdio>

using namespace Engine;

namespace {

struct Moment {
    Vector3 racer, camera;
    Quaternion direction;
};

// What a share of the moments stays below.
float Share(std::vector<float> values, double share) {
    std::ranges::sort(values);
    return values.at(static_cast<size_t>(static_cast<double>(values.size() - 1) * share));
}

void Measure(const char* id, Rect viewport) {
    Application application;
    const TrackRace& race = StartDrivenRace(id);
    RaceCamera& view = *FindInScenes<RaceCamera>();
    Camera& camera = *view.object().Find<Camera>();
    camera.viewport = viewport;
    application.RunFor(2.5);
    std::vector<Moment> moments;
    const Player& player = *race.currentPlayer();
    while (!player.hasCrossedFinishLine && moments.size() < 60 * 90) {
        application.RunFrame();
        const Transform& place = camera.object().transform;
        moments.push_back({player.centerOfMass(), place.position(), place.rotation()});
    }
    constexpr size_t longest = 180;
    constexpr float farthestStep = 2;  // metres; farther on somebody was put back onto the track
    std::vector<float> seconds, speeds, sizes;
    for (size_t i = 0; i + longest < moments.size(); ++i) {
        camera.object().transform.SetPosition(moments[i].camera);
        camera.object().transform.SetRotation(moments[i].direction);
        const Vector3& racer = moments[i].racer;
        size_t ahead = 0;
        bool isWhole = true;
        while (ahead < longest && view.IsInsideViewfrustum(moments[i + ahead].racer)) {
            isWhole &= std::abs(moments[i + ahead + 1].racer.x - moments[i + ahead].racer.x) < farthestStep;
            ++ahead;
        }
        if (!isWhole) continue;
        const float speed = (moments[i + 1].racer.x - racer.x) * 60;
        speeds.push_back(speed);
        sizes.push_back(camera.WorldToViewport(racer + Vector3(1, 0, 0)).x -
                        camera.WorldToViewport(racer - Vector3(1, 0, 0)).x);
        if (speed > 10) seconds.push_back(static_cast<float>(ahead) / 60);
    }
    std::printf(
        "%-9s %.2f: %4.1f m/s at most, %4.1f usually; in view %.2f s at least, %.2f s in 19 of 20, %.2f s "
        "usually; bike %.3f at least, %.3f usually\n",
        id, double(camera.aspect()), double(Share(speeds, 1)), double(Share(speeds, 0.5)),
        double(Share(seconds, 0)), double(Share(seconds, 0.05)), double(Share(seconds, 0.5)),
        double(Share(sizes, 0)), double(Share(sizes, 0.5)));
    std::fflush(stdout);
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    if (argumentCount < 2) throw Misuse();
    Log::SetQuiet(true);
    for (int i = 1; i < argumentCount; ++i)
        for (const float width : {1.0f, 0.75f}) Measure(arguments[i], {0, 0, width, 1});
    return 0;
}
