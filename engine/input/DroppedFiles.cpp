/*
 * Gathers dropped paths in one list and swaps them into another in the frame loop's input phase,
 * so that what all() returns changes only there.
 */
#include "engine/input/DroppedFiles.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"

#include <utility>

namespace Engine {
namespace {

struct DropZone : Component {
    DropZone() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Input,
                                            [this] { files = std::exchange(changes, {}); });
    }

    std::vector<std::string> files;
    std::vector<std::string> changes;  ///< since the last frame's input
};

}  // namespace

// The reference stays, but its contents are replaced with each frame's input.
const std::vector<std::string>& DroppedFiles::all() {
    return Service<DropZone>().files;
}

void DroppedFiles::Drop(std::string path) {
    Service<DropZone>().changes.push_back(std::move(path));
}

}  // namespace Engine
