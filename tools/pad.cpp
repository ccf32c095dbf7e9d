// ./tool pad [GAME OPTIONS]: plays the game in its window with a controller that needs no plug. What one does
// with it is typed, a part and how far it is pressed on each line: "a 1", "a 0", "dpdown 1", "leftx -0.5",
// "righttrigger 1". "unplug" and "plug" take it away and bring it back.

#include "app/Program.h"
#include "tools/Tool.h"

#include <chrono>
#include <iostream>
#include <thread>

#include <SDL.h>

namespace {

class Pad {
public:
    Pad() { Plug(); }

    // Throws what is no line as above.
    void Obey(const std::string& line) {
        if (line == "plug") return Plug();
        if (line == "unplug") return Unplug();
        const size_t space = std::min(line.find(' '), line.size());
        const std::string part = line.substr(0, space);
        const double way = std::stod(line.substr(space));
        const auto button = SDL_GameControllerGetButtonFromString(part.c_str());
        const auto axis = SDL_GameControllerGetAxisFromString(part.c_str());
        if (button != SDL_CONTROLLER_BUTTON_INVALID)
            SDL_JoystickSetVirtualButton(stick, button, way != 0);
        else if (axis == SDL_CONTROLLER_AXIS_INVALID)
            throw std::invalid_argument(part);
        else
            Move(axis, axis < SDL_CONTROLLER_AXIS_TRIGGERLEFT ? way : 2 * way - 1);
    }

private:
    void Plug() {
        if (stick) return;
        index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                          SDL_CONTROLLER_BUTTON_MAX, 0);
        stick = SDL_JoystickOpen(index);
        for (const int trigger : {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT})
            Move(trigger, -1);
    }

    void Unplug() {
        if (!stick) return;
        SDL_JoystickClose(std::exchange(stick, nullptr));
        SDL_JoystickDetachVirtual(index);
    }

    void Move(int axis, double way) {
        SDL_JoystickSetVirtualAxis(stick, axis,
                                   static_cast<Sint16>(std::clamp(way, -1., 1.) * SDL_JOYSTICK_AXIS_MAX));
    }

    int index = -1;
    SDL_Joystick* stick = nullptr;
};

void Listen() {
    while (!SDL_WasInit(SDL_INIT_GAMECONTROLLER)) std::this_thread::sleep_for(std::chrono::milliseconds(50));
    Pad pad;
    for (std::string line; std::getline(std::cin, line);) {
        try {
            pad.Obey(line);
        } catch (const std::logic_error&) {
            std::fprintf(stderr, "\"%s\" is nothing that one can do with a controller\n", line.c_str());
        }
    }
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    std::thread(Listen).detach();
    return RunProgram(argumentCount, arguments);
}
