// Drives one bike over a ground without a window and prints where it is after each step.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/levels/LevelGround.h"
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <charconv>
#include <cstdio>
#include <string>
#include <vector>

namespace {

constexpr const char* usage = "usage: ./tool ride GROUND INPUT STEPS [--gravity G] [--start X]";

[[noreturn]] void Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    std::exit(2);
}

template <class Number>
Number ParseNumber(std::string_view text, const std::string& what) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() ||
        !std::isfinite(static_cast<double>(number)))
        Fail(what + " is no number: " + std::string(text));
    return number;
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

struct Keys {
    int fromStep;
    PhysicsInput input;
};

std::vector<Keys> ReadInput(const char* path) {
    std::vector<Keys> all;
    ForEachLine(path, [&](std::string_view line, const std::string& place) {
        const size_t blank = line.find(' ');
        if (blank == std::string_view::npos || blank + 1 == line.size())
            Fail(place + ": needs a step and keys");
        Keys keys{ParseNumber<int>(line.substr(0, blank), place + ": the step"), {}};
        if (keys.fromStep < 0 || (!all.empty() && keys.fromStep <= all.back().fromStep))
            Fail(place + ": steps must rise from 0");
        const std::string_view held = line.substr(blank + 1);
        for (const char key : held == "-" ? "" : held) {
            switch (key) {
                case 't':
                    keys.input.throttle = true;
                    break;
                case 'b':
                    keys.input.brake = true;
                    break;
                case 'l':
                    keys.input.leanLeft = true;
                    break;
                case 'r':
                    keys.input.leanRight = true;
                    break;
                case 'g':
                    keys.input.go = true;
                    break;
                default:
                    Fail(place + ": unknown key " + std::string(1, key));
            }
        }
        all.push_back(keys);
    });
    return all;
}

// Bare dirt on given heights.
class DirtGround : public LevelGround {
public:
    explicit DirtGround(std::vector<float> data) : heights(std::move(data)) {}

    const std::vector<float>& heightData() const override { return heights; }
    Engine::Vector2 heightScale() const override {
        return Engine::Vector2(0.2f, 1) * PhysicsScale::meters2Verlet;
    }
    TrackData::TrackMaterialProportions GetTrackMaterialProportions(float) const override {
        return {.dirt = 255};
    }
    float GetSlope(float) const override { return 0.5f; }

    float GetHeight(float x) const {
        const float position = std::clamp(x / 0.2f, 0.f, static_cast<float>(heights.size() - 1));
        const size_t left = std::min(static_cast<size_t>(position), heights.size() - 2);
        return heights[left] + (heights[left + 1] - heights[left]) * (position - static_cast<float>(left));
    }

private:
    std::vector<float> heights;
};

void Print(int step, const PlayerPhysics& physics) {
    const Bike& bike = *physics.bike;
    const auto& rear = bike.rearWheel->position();
    const auto& front = bike.frontWheel->position();
    std::printf("%d,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%.17g,%d,%d,%d,%d\n", step, rear.x, rear.y,
                front.x, front.y, bike.centerOfMass.x, bike.centerOfMass.y,
                static_cast<double>(physics.frameAngle()), static_cast<double>(physics.riderAngle()),
                bike.rearWheelCollision->HasContact(0.05f), bike.frontWheelCollision->HasContact(0.05f),
                bike.isAirborne, bike.isCrashing);
}

}  // namespace

int main(int argc, char** argv) {
    Engine::Log::SetQuiet(true);
    std::vector<const char*> positional;
    std::optional<float> start;
    for (int i = 1; i < argc; ++i) {
        const std::string_view argument = argv[i];
        if (!argument.starts_with("--")) {
            positional.push_back(argv[i]);
            continue;
        }
        if ((argument != "--gravity" && argument != "--start") || i + 1 == argc) Fail(usage);
        const char* value = argv[++i];
        if (argument == "--gravity")
            VerletPhysics::PhysicsSystem::defaultGravity = {0, ParseNumber<double>(value, "--gravity")};
        else
            start = ParseNumber<float>(value, "--start");
    }
    if (positional.size() != 3) Fail(usage);
    const DirtGround ground(ReadGround(positional[0]));
    const std::vector<Keys> keys = ReadInput(positional[1]);
    const int steps = ParseNumber<int>(positional[2], "STEPS");

    Engine::Application application;
    auto& physics = Engine::SceneObject::Create("Bike").Add<PlayerPhysics>();
    physics.Init(ground, false);
    if (start) physics.Respawn(PhysicsScale::ToPhysics({*start, ground.GetHeight(*start)}));

    std::puts(
        "step,rearX,rearY,frontX,frontY,comX,comY,frameAngle,riderAngle,rearContact,frontContact,airborne,"
        "crashing");
    PhysicsInput input;
    size_t next = 0;
    for (int step = 0; step < steps; ++step) {
        if (next < keys.size() && keys[next].fromStep == step) input = keys[next++].input;
        physics.HandleInput(input);
        physics.UpdatePhysics(Engine::Clock::fixedStep);
        physics.UpdateMaterial();
        Print(step, physics);
    }
}
