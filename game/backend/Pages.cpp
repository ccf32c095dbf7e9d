/*
 * Joins the address of a page from the server's address, the page's name and the language.
 */
#include "game/backend/Pages.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"

// In German "help" ends in "pages/help-de.html", in English in "pages/help.html". serverUrl must
// end with a slash, as none is added.
std::string Pages::AddressOf(std::string_view name) {
    const std::string code = Engine::Localisation::languageCode();
    return Engine::Service<ZarvoNet::GlobalSettings>().serverUrl + "pages/" + std::string(name) +
           (code == "en" ? "" : "-" + code) + ".html";
}
