#include "game/backend/Pages.h"

#include "engine/input/Browser.h"
#include "game/backend/GlobalSettings.h"

void Pages::Open(std::string_view name) {
    Engine::Browser::Open(ZarvoNet::GlobalSettings::Current().serverUrl + "pages/" + std::string(name) +
                          ".html");
}
