// ./tool film LEVEL FROM SECONDS FOLDER: computer drivers race on a level. The folder gets what a player sees
// from that second on, 30 pictures in each (0000.jpg, 0001.jpg...), and what he hears (sound.wav).
// It prints the most that a picture asked of the graphics card.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Service.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/sound/AudioOutput.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "tools/DrivenRace.h"
#include "tools/Tool.h"

#include <algorithm>
#include <cstdio>

using namespace Engine;

namespace {

constexpr int framesPerPicture = 2;

void Film(double from, double seconds, const std::filesystem::path& folder) {
    Application& application = Application::Current();
    application.RunFor(from);
    const size_t before = Service<AudioOutput>().recording().samples.size();
    const int pictures = static_cast<int>(seconds / Clock::fixedStep) / framesPerPicture;
    Painter::Effort most;
    for (int i = 0; i < pictures; ++i) {
        for (int frame = 0; frame < framesPerPicture; ++frame) application.RunFrame();
        char name[16];
        std::snprintf(name, sizeof name, "%04d.jpg", i);
        ReplaceFile(folder / name, Screen::Capture().ToJpeg(95));
        const Painter::Effort& effort = Service<Painter>().effort();
        most = {std::max(most.drawCalls, effort.drawCalls), std::max(most.triangles, effort.triangles)};
    }
    std::printf("%d calls, %zu triangles\n", most.drawCalls, most.triangles);
    SoundRecording sound = Service<AudioOutput>().recording();
    sound.samples.erase(sound.samples.begin(), sound.samples.begin() + static_cast<std::ptrdiff_t>(before));
    ReplaceFile(folder / "sound.wav", sound.ToWav());
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 4, 4);
    const auto from = NumberOf<double>(arguments[2]), seconds = NumberOf<double>(arguments[3]);
    Application application;
    Service<AudioOutput>().Record();
    StartDrivenRace(arguments[1]);
    HUD::game().drivingHelp->SetActive(false);
    Film(from, seconds, arguments[4]);
    return 0;
}
