#pragma once

#include <string>
#include <string_view>

/// The server's pages for players: "terms", "privacy", "help" and "support".
namespace Pages {

/// Where one stands, in the player's language.
std::string AddressOf(std::string_view name);

}  // namespace Pages
