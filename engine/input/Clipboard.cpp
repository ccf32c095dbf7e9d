/*
 * Reads and writes the system's clipboard through SDL, and keeps its own copy to read from where
 * there is no display.
 */
#include "engine/input/Clipboard.h"

#include "engine/core/PerRun.h"

#include <memory>
#include <string_view>

#include <SDL.h>

namespace Engine {
namespace {

PerRun<std::string> ownText;

bool hasDisplay() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) != "offscreen";
}

}  // namespace

std::string Clipboard::text() {
    if (!hasDisplay()) return *ownText;
    // SDL allocates the text, so SDL_free has to release it.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text.get();
}

void Clipboard::SetText(const std::string& text) {
    *ownText = text;
    if (hasDisplay()) SDL_SetClipboardText(text.c_str());
}

}  // namespace Engine
