// ./tool contrast [FOLDER]: tells how clearly the line of the track stands out in every variation of each
// environment: how much brighter its top is than the lip below it. Fails where players could lose it. The
// pictures that it looks at go to the folder.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Enum.h"
#include "engine/draw/Camera.h"
#include "engine/math/Quaternion.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"
#include "tools/Tool.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace Engine;

namespace {

constexpr int width = 1280, height = 720;
constexpr float leastContrast = 1.3f;  // at dusk one still sees it well

// How bright a place of the track looks to the eye: from 0 to 1.
float Brightness(const Camera& camera, const Image& picture, const Vector3& place) {
    const Vector3 share = camera.WorldToViewport(place);
    const auto x = static_cast<int>(share.x * width), y = static_cast<int>(share.y * height);
    if (x < 0 || y < 0 || x >= width || y >= height) return -1;
    const auto linear = [&](int channel) {
        return std::pow(static_cast<float>(picture.At(x, y)[channel]) / 255, 2.2f);
    };
    return 0.2126f * linear(0) + 0.7152f * linear(1) + 0.0722f * linear(2);
}

// The contrast that nine of ten places of a picture reach.
float Contrast(const Level& level, const Camera& camera, const Image& picture) {
    const float middle = camera.object().transform.position().x;
    std::vector<float> found;
    for (float x = middle - 8; x < middle + 8; x += 0.1f) {
        const float ground = level.GetCachedElevation(x);
        const float top = Brightness(camera, picture, {x, ground, -1});
        const float lip = Brightness(camera, picture, {x, ground - 0.25f, -2.1f});
        if (top >= 0 && lip >= 0) found.push_back((top + 0.05f) / (lip + 0.05f));
    }
    if (found.empty()) return 0;
    std::ranges::sort(found);
    return found[found.size() / 10];
}

bool Check(LevelEnvironmentType environment, const std::string& variation, const char* folder) {
    Application application;
    Level& level = *LevelEnvironmentTypeMethods::LoadLevel(environment)->Instantiate().Find<Level>();
    LevelData data(std::make_shared<LevelMeta>());
    data.meta->environmentVariation = variation;
    data.trackData = TrackGenerator(3).Generate({});
    const Promise<> built = level.Build(data);
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.object().transform.SetRotation(AngleAxis(4, {1, 0, 0}));
    float least = 100;
    for (const float x : {110.0f, 180.0f, 250.0f, 320.0f, 390.0f}) {
        camera.object().transform.SetPosition({x, level.GetCachedElevation(x) + 2.8f, -16});
        application.RunFor(0.5);
        const Image picture = camera.TakePicture(width, height);
        least = std::min(least, Contrast(level, camera, picture));
        const std::string name =
            NameOf(environment) + "-" + variation + "-" + std::to_string(static_cast<int>(x));
        if (folder) ReplaceFile(std::filesystem::path(folder) / (name + ".png"), picture.ToPng());
    }
    std::printf("%-8s %-8s %.1f\n", NameOf(environment).c_str(), variation.c_str(),
                static_cast<double>(least));
    return least >= leastContrast;
}

std::vector<std::string> VariationsOf(LevelEnvironmentType environment) {
    const Application application;
    std::vector<std::string> names;
    const auto* effects =
        LevelEnvironmentTypeMethods::LoadLevel(environment)->Instantiate().Find<LevelEffects>();
    for (const auto& setting : effects->settings) names.push_back(setting.variation);
    return names;
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 0, 1);
    Log::SetQuiet(true);
    if (argumentCount > 1) std::filesystem::create_directories(arguments[1]);
    bool isClear = true;
    for (const auto environment : {LevelEnvironmentType::Quarry, LevelEnvironmentType::Iceland})
        for (const std::string& variation : VariationsOf(environment))
            isClear &= Check(environment, variation, argumentCount > 1 ? arguments[1] : nullptr);
    return isClear ? 0 : 1;
}
