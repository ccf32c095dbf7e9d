#pragma once

#include "engine/core/Promise.h"
#include "game/backend/ServerName.h"

/// All that the server keeps of the player.
namespace Account {

/// Where the player has no account yet, he is who he was on the last server until he makes one.
void TakeAlong(const ZarvoNet::ServerName& last);
/// The server has refused the account. Another file may have the right password, as when the player has come
/// by way of a wrong address. Or the server has got back the accounts that it had before it began anew, and
/// with them one that he had then. Resolves with whether he is signed in again.
Engine::Promise<bool> SignInAgain(Engine::Component& listener);

/// The player has signed in to an account that he had before: what this device knew without the account is
/// forgotten, the wallet too. Changes of the account that it could not send back then are sent now. Always
/// resolves.
Engine::Promise<> Load(Engine::Component& listener);

/// Asks the server who the player is by now: he may have become a moderator since he signed in, or have
/// chosen his name on another device.
void Refresh(Engine::Component& listener);

}  // namespace Account
