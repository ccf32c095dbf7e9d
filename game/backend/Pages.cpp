#include "game/backend/Pages.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/input/Browser.h"
#include "game/backend/GlobalSettings.h"

void Pages::Open(std::string_view name) {
    const std::string code = Engine::Localisation::languageCode();
    Engine::Browser::Open(Engine::Service<ZarvoNet::GlobalSettings>().serverUrl + "pages/" +
                          std::string(name) + (code == "en" ? "" : "-" + code) + ".html");
}
