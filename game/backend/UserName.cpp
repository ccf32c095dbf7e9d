/*
 * Picks the name to show for a user: the player's own comes from the settings, and an empty one
 * becomes a localised placeholder.
 */
#include "game/backend/UserName.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"

std::string NameOf(const User& user) {
    const auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
    const std::string name = user.isMe() ? settings.playerUsername() : user.username;
    return name.empty() ? Engine::Localisation::Text("Menus/Board/Nameless") : name;
}
