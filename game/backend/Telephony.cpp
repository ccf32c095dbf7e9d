/*
 * Takes the country from the locale in the environment: a LC_ALL that is unset or names no
 * country, such as "C", leaves the choice to LANG.
 */
#include "game/backend/Telephony.h"

#include <cstdlib>
#include <string_view>

// Such as SE in "sv_SE.UTF-8".
std::string Telephony::CountryOfDevice() {
    for (const char* name : {"LC_ALL", "LANG"}) {
        const char* setting = std::getenv(name);
        const std::string_view locale = setting ? setting : "";
        if (const size_t bar = locale.find('_'); bar != locale.npos && locale.size() >= bar + 3)
            return std::string(locale.substr(bar + 1, 2));
    }
    return {};
}
