/*
 * Presents the overlay's buttons as one more controller. Whoever handles the buttons sets the
 * flags, and OnFrame passes their state on under a number of its own. A flag counts as held until
 * it is set to false or ClearInputState resets them together.
 */
#include "game/race/HudInputDevice.h"

#include "engine/input/Controllers.h"

using Engine::ControllerPart;

namespace {

constexpr int controller = 1000;  // none that the player holds has this number

}  // namespace

void HudInputDevice::ClearInputState() {
    throttle = brake = leanLeft = leanRight = scrub = restart = pause = false;
    Engine::Controllers::Remove(controller);
}

void HudInputDevice::OnFrame() {
    // Released parts are reported as well, with 0, since otherwise a part once pressed would stay
    // down.
    for (const auto& [part, isHeld] : {std::pair(ControllerPart::PadLeft, leanLeft),
                                       {ControllerPart::PadRight, leanRight},
                                       {ControllerPart::SouthButton, throttle},
                                       {ControllerPart::EastButton, scrub},
                                       {ControllerPart::WestButton, brake},
                                       {ControllerPart::NorthButton, restart},
                                       {ControllerPart::Menu, pause}})
        Engine::Controllers::Move(part, isHeld ? 1.f : 0.f, controller);
}

void HudInputDevice::OnRemove() {
    Engine::Controllers::Remove(controller);
}
