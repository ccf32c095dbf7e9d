// ./tool ride GROUND INPUT STEPS [--gravity G] [--start X]: drives one bike over a ground without a window
// and prints where it is after each step. GROUND has a height on each line, INPUT what is pressed when:
// ./play --help tells how.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/FormatError.h"
#include "game/levels/PlainGround.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/InputScript.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "tools/Tool.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace {

// Ends the process with exit code 2 and never returns, which is why ReadInput can end in a catch
// without giving a value.
[[noreturn]] void Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    std::exit(2);
}

// Takes the whole text or nothing: blanks, a plus sign, an empty text or letters behind the number
// end in Fail. As a height, "1e-60" becomes 0.
template <class Number>
Number ParseNumber(std::string_view text, const std::string& what) {
    // A float is read as a double, so that heights next to nothing are no error.
    std::conditional_t<std::is_integral_v<Number>, Number, double> number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars accepts "inf" and "nan", so they need this check. It looks at the float value for
    // each type: --gravity 1e39 fits a double but not a float, and is refused.
    if (error != std::errc() || end != text.data() + text.size() ||
        !std::isfinite(static_cast<float>(number)))
        Fail(what + " is no number: " + std::string(text));
    return static_cast<Number>(number);
}

// Calls a function with each line of a file and its place, "FILE:LINE".
template <class Function>
void ForEachLine(const char* path, Function function) {
    std::string content;
    try {
        content = Engine::ReadFile(path);
    } catch (const std::exception&) {
        Fail(std::string(path) + ": cannot be read");
    }
    int number = 0;
    for (size_t start = 0; start < content.size();) {
        // Without a final newline find gives npos, which min cuts to the end. A final newline adds
        // no empty line: "1\n2\n" sets start to 4, the size, and the loop ends. An empty line in
        // between is passed on, and ReadGround fails on it.
        const size_t end = std::min(content.find('\n', start), content.size());
        std::string_view line(content.data() + start, end - start);
        if (line.ends_with('\r')) line.remove_suffix(1);
        function(line, std::string(path) + ":" + std::to_string(++number));
        start = end + 1;
    }
}

std::vector<float> ReadGround(const char* path) {
    std::vector<float> heights;
    ForEachLine(path, [&](std::string_view line, const std::string& place) {
        heights.push_back(ParseNumber<float>(line, place + ": the height"));
    });
    if (heights.size() < 2) Fail(std::string(path) + ": a ground needs two heights at least");
    return heights;
}

InputScript ReadInput(const char* path) {
    try {
        return InputScript(Engine::ReadFile(path), path);
    } catch (const Engine::FormatError& error) {
        // A fault in the script brings its own message. This catch stands before the general one,
        // which would otherwise report it as a file that cannot be read.
        Fail(error.what());
    } catch (const std::exception&) {
        Fail(std::string(path) + ": cannot be read");
    }
}

void Print(int step, const PlayerPhysics& physics) {
    const Bike& bike = *physics.bike;
    const auto& rear = bike.rearWheel->position();
    const auto& front = bike.frontWheel->position();
    // Seventeen significant digits give back the same double when read, so two rides can be
    // compared exactly. The order has to match the header that Run prints.
    std::printf("%d,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%d,%d,%d,%d\n", step, rear.x, rear.y,
                front.x, front.y, bike.centerOfMass.x, bike.centerOfMass.y,
                static_cast<double>(physics.frameAngle()), static_cast<double>(physics.riderAngle()),
                bike.rearWheelCollision->HasContact(0.05f), bike.frontWheelCollision->HasContact(0.05f),
                bike.isAirborne, bike.isCrashing);
}

}  // namespace

int Run(int argc, char** argv) {
    Engine::Log::SetQuiet(true);
    std::vector<const char*> positional;
    std::optional<float> start;
    std::optional<double> gravity;
    for (int i = 1; i < argc; ++i) {
        const std::string_view argument = argv[i];
        // A single dash makes no option, so "-5" lands among the positional arguments and gets as
        // far as the check of STEPS.
        if (!argument.starts_with("--")) {
            positional.push_back(argv[i]);
            continue;
        }
        if ((argument != "--gravity" && argument != "--start") || i + 1 == argc) throw Misuse();
        const char* value = argv[++i];
        if (argument == "--gravity")
            gravity = ParseNumber<double>(value, "--gravity");
        else
            start = ParseNumber<float>(value, "--start");
    }
    if (positional.size() != 3) throw Misuse();
    const PlainGround ground(ReadGround(positional[0]));
    const InputScript input = ReadInput(positional[1]);
    const int steps = ParseNumber<int>(positional[2], "STEPS");
    if (steps < 0) Fail("STEPS is below 0: " + std::string(positional[2]));

    Engine::Application application;
    auto& physics = Engine::SceneObject::Create("Bike").Add<PlayerPhysics>();
    physics.Init(ground, false);
    if (gravity) physics.bike->SetGravity({0, *gravity});
    // Comes after Init, which gives the bike its ground. The height is looked up at the unscaled
    // X, then both are converted together.
    if (start) physics.Respawn(PhysicsScale::ToPhysics({*start, ground.GetHeight(*start)}));

    std::puts(
        "step,rearX,rearY,frontX,frontY,comX,comY,frameAngle,riderAngle,rearContact,frontContact,airborne,"
        "crashing");
    for (int step = 0; step < steps; ++step) {
        // The input of a step is applied before that step is computed. With STEPS 0 only the
        // header is printed.
        physics.HandleInput(input.At(step));
        physics.UpdatePhysics(Engine::Clock::fixedStep);
        physics.UpdateMaterial();
        Print(step, physics);
    }
    // Output to a file is buffered, so a full disk may show only here; without the check a cut-off
    // table would pass as a success.
    if (std::fflush(stdout) != 0) Fail("standard output cannot be written");
    return 0;
}
