#pragma once

#include "engine/core/Application.h"
#include "engine/core/FolderLock.h"

#include <memory>

namespace DataFolder {

/// Takes the folder of the player's files for this game alone. When that cannot be, a window says why, and
/// the player can try again; none when he closes it. Without a window a std::runtime_error says it.
std::unique_ptr<Engine::FolderLock> Claim(const Engine::Application::Options& options);

}  // namespace DataFolder
