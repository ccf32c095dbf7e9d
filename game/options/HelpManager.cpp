/*
 * Opens help pages in the browser; the two shortcuts pass fixed names to ShowPage, which looks up
 * the address.
 */
#include "game/options/HelpManager.h"

#include "engine/data/Localisation.h"
#include "engine/input/Browser.h"
#include "game/backend/Pages.h"
#include "game/menus/AlertPopup.h"

using Engine::Localisation::Text;

void HelpManager::ShowPage(std::string_view name) {
    const std::string address = Pages::AddressOf(name);
    // The address is joined to texts already translated, hence the popup that takes finished text.
    if (!Engine::Browser::Open(address))
        AlertPopup::ShowNonLocalized(AlertPopup::Type::Ok, Text("Menus/Help/NoBrowserTitle"),
                                     Text("Menus/Help/NoBrowser") + "\n" + address);
}

void HelpManager::ShowFAQs() {
    ShowPage("help");
}

void HelpManager::ShowSupport() {
    ShowPage("support");
}
