#pragma once

#include "game/backend/User.h"

/// A player's name as screens show it: he may not have chosen one yet.
std::string NameOf(const User& user);
