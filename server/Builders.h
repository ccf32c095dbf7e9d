#pragma once

#include "server/Storage.h"

/// The tracks that the server's own riders have built, so that there is something to find among the tracks of
/// all players from the first day on. Their files come with the game.
namespace BackEnd::Builders {

/// Publishes those that are not there yet. It needs the accounts of the Riders.
void Publish(Storage& storage);

}  // namespace BackEnd::Builders
