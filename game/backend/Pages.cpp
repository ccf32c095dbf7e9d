#include "game/backend/Pages.h"

#include "engine/data/Localisation.h"
#include "engine/input/Browser.h"
#include "game/backend/GlobalSettings.h"

void Pages::Open(std::string_view name) {
    const std::string code = Engine::Localisation::languageCode();
    Engine::Browser::Open(ZarvoNet::GlobalSettings::Current().serverUrl + "pages/" + std::string(name) +
                          (code == "en" ? "" : "-" + code) + ".html");
}
