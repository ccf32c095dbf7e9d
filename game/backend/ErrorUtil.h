#pragma once

#include "engine/core/Promise.h"

#include <string>

/// Texts for failures, above all for those of requests.
namespace ErrorUtil {

/// For the player, who also reads what a server says, but not what the program says to itself. The log gets
/// all of it.
std::string GetUserMessage(const Engine::Failure& error);
/// Nobody answered.
bool IsNoConnection(const Engine::Failure& error);
/// One whose text the player reads as it is: there is no use in trying again.
Engine::Failure ForPlayer(std::string text);
/// For the log.
std::string GetDetailedMessage(const Engine::Failure& error);

}  // namespace ErrorUtil
