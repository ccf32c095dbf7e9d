#pragma once

#include <string>

namespace Engine {
class Failure;
}

/// Texts for failures, above all for those of requests.
namespace ErrorUtil {

/// For the player.
std::string GetUserMessage(const Engine::Failure& error);
/// For the log.
std::string GetDetailedMessage(const Engine::Failure& error);

}  // namespace ErrorUtil
