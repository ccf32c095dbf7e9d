#pragma once

#include <string>
#include <vector>

namespace Engine {

/// Files that the player drags onto the window.
namespace DroppedFiles {

/// The paths of those that he let go in this frame.
const std::vector<std::string>& all();

/// What the player does, from the window or in his place. It counts from the next frame's input on.
void Drop(std::string path);

}  // namespace DroppedFiles
}  // namespace Engine
