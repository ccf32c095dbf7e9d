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
/// Keeps the account that the next one is about to replace on the server at hand.
void KeepFormer(const std::string& nextUserId);
/// What else the player has to sign in with, and the server at hand may hear: accounts with the same files
/// that others of his have replaced there, and other passwords for this one. Of these the game's own server
/// may hear all. Any other one may hear that for the game's own alone, in whose file older games kept the
/// only account that there was: whoever answers at an address could say that he knows the player.
std::vector<Credential> FindOthers(const Credential& account);

}  // namespace ZarvoNet::CredentialFiles
