#include "engine/data/Culture.h"

#include <cstdlib>

namespace Engine {
namespace {

const Culture* current = &Culture::english;

}  // namespace

const Culture& Culture::Current() {
    return *current;
}

void Culture::SetCurrent(const Culture& culture) {
    current = &culture;
}

const Culture& Culture::OfDevice() {
    for (const char* name : {"LC_ALL", "LC_NUMERIC", "LANG"})
        if (const char* locale = std::getenv(name); locale && *locale)
            return std::string_view(locale).starts_with(swedish.language) ? swedish : english;
    return english;
}

}  // namespace Engine
