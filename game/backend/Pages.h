#pragma once

#include <string_view>

/// The server's pages for players: "terms", "privacy", "help" and "support".
namespace Pages {

/// Opens one in the browser, in the player's language.
void Open(std::string_view name);

}  // namespace Pages
