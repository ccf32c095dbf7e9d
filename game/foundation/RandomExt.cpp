/*
 * Draws values from the application's shared generator, while Digits asks the system's random
 * device. DeviceIdentifier stores such digits in the preferences on first use and reads them from
 * there afterwards. UUID joins that identifier, the clock's ticks and a drawn number.
 */
#include "game/foundation/RandomExt.h"

#include "engine/data/Format.h"

#include <climits>
#include <random>

namespace RandomExt {
namespace {

Engine::Random& Shared() {
    return Engine::Application::Current().random;
}

}  // namespace

std::string Digits(size_t count) {
    std::random_device device;
    std::string digits;
    while (digits.size() < count) digits += Engine::Format("{0:x8}", static_cast<int>(device()));
    // Each draw adds eight digits, so a count of 20 takes three draws and loses the last four
    // digits here.
    return digits.substr(0, count);
}

std::string DeviceIdentifier() {
    constexpr const char* key = "DeviceIdentifier";
    Engine::Preferences& preferences = Engine::Application::Current().preferences;
    if (!preferences.Has(key)) {
        preferences.SetText(key, Digits(16));
        // Saved at once, so that the next run finds the same identifier.
        preferences.Save();
    }
    return preferences.GetText(key);
}

bool boolValue() {
    return Percent(50);
}

bool Percent(int percent) {
    return Shared().Int(0, 100) < percent;
}

bool Percent(float fraction) {
    return Shared().Float() < fraction;
}

Engine::Colour color() {
    const float red = Shared().Float();
    const float green = Shared().Float();
    return {red, green, Shared().Float(), 1};
}

std::string UUID() {
    return Engine::Format("-a-{0}-{1:x16}-{2:x8}", DeviceIdentifier(),
                          Engine::Application::Current().clock.utcNow().ticks,
                          Shared().Int(INT_MIN, INT_MAX));
}

}  // namespace RandomExt
