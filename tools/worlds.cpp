// ./tool worlds FOLDER: takes the pictures that cards of tracks show of the environments' variations. They
// stand in assets/textures/Worlds.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/draw/Camera.h"
#include "engine/math/Quaternion.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"
#include "tools/Tool.h"

#include <cstdio>

using namespace Engine;

namespace {

// Environment and variation together name the picture's file, so each pair may stand only once in
// the table; "evening" occurs in both environments.
struct View {
    LevelEnvironmentType environment;
    const char* variation;
    float x;  ///< metres along the track
};
constexpr auto Quarry = LevelEnvironmentType::Quarry, Iceland = LevelEnvironmentType::Iceland;
constexpr View views[]{
    {Quarry, "evening", 245},     {Quarry, "copper", 290},      {Quarry, "copperNoon", 290},
    {Quarry, "copperDust", 155},  {Quarry, "copperDusk", 245},  {Quarry, "salt", 155},
    {Quarry, "saltDawn", 245},    {Quarry, "saltHaze", 335},    {Quarry, "saltDusk", 290},
    {Quarry, "pines", 335},       {Quarry, "pinesClear", 245},  {Quarry, "pinesRain", 155},
    {Quarry, "pinesDusk", 290},   {Iceland, "evening", 335},    {Iceland, "morning", 155},
    {Iceland, "farmHay", 245},    {Iceland, "farmShower", 335}, {Iceland, "farmDusk", 290},
    {Iceland, "rain", 290},       {Iceland, "coastClear", 155}, {Iceland, "coastFog", 245},
    {Iceland, "coastStorm", 335}, {Iceland, "ash", 425},        {Iceland, "ashNight", 470},
    {Iceland, "ashSmoke", 290},   {Iceland, "ashDawn", 245},
};

// Each picture gets its own application and a freshly loaded level, so nothing of one view carries
// over into the next.
Image Take(const View& view) {
    constexpr int width = 960, height = 480;
    Application application;
    Level& level = *LevelEnvironmentTypeMethods::LoadLevel(view.environment)->Instantiate().Find<Level>();
    LevelData data(std::make_shared<LevelMeta>());
    data.meta->environmentVariation = view.variation;
    // The same seed for all views, so x means the same place on the same track throughout. Another
    // seed would change what the x values in the table show.
    data.trackData = TrackGenerator(3).Generate({});
    // The variation has to be set in the metadata before this call. The cached elevation is read
    // right after it, before a frame has run, so the heights must be there when Build returns.
    const Promise<> built = level.Build(data);
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    // The camera's height follows the track: 4 above the ground at x, and 16 to the side of it.
    camera.object().transform.SetPosition({view.x, level.GetCachedElevation(view.x) + 4, -16});
    camera.object().transform.SetRotation(AngleAxis(2, {1, 0, 0}));
    application.RunFor(2);  // until rain falls
    // Drawn at 1920 x 960 and halved to 960 x 480, so each final pixel comes from a finer picture.
    return camera.TakePicture(2 * width, 2 * height).Halved(false);
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 1, 1);
    std::filesystem::create_directories(arguments[1]);
    Log::SetQuiet(true);
    for (const View& view : views) {
        const std::string name = NameOf(view.environment) + "-" + view.variation + ".png";
        // The picture is taken and encoded before the file is touched, so if either throws, an
        // older picture stays in place.
        ReplaceFile(std::filesystem::path(arguments[1]) / name, Take(view).ToPng());
    }
    return 0;
}
