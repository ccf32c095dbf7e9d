#pragma once

#include "game/backend/Credential.h"
#include "game/foundation/Path.h"

#include <string>
#include <vector>

/// The files of the accounts that the player has, one for each server. One key protects all passwords.
namespace ZarvoNet::CredentialFiles {

Utils::Path Key();
/// The account in a file, with its password as it is; raises what is wrong with it.
Credential Read(const Utils::Path& file);
/// Makes a credential ready that was read from a file otherwise.
void Open(Credential& credential);
/// Other passwords that the player has for an account and that the server at hand may hear. The game's own
/// may hear all. Any other one may hear that for the game's own alone, in whose file older games kept the
/// only account that there was: whoever answers at an address could say that he knows the player.
std::vector<std::string> FindOtherPasswords(const Credential& account);

}  // namespace ZarvoNet::CredentialFiles
