#pragma once

#include "engine/data/OrderedMap.h"

#include <filesystem>
#include <mutex>
#include <string>

namespace BackEnd {

/// The values that the server sets for all games. They stand in assets/data/RemoteConfiguration.json, and
/// those that the server's owner wants otherwise in a file of that name in the data folder. Both may be
/// changed while the server runs. May be used from any thread.
class RemoteValues {
public:
    using Values = Engine::OrderedMap<std::string, std::string>;

    explicit RemoteValues(const std::filesystem::path& dataFolder);

    Values Give();
    /// Reads as much of a file as can be read, if it has a line for each value; the log names the rest.
    static Values Read(const std::filesystem::path& path);

private:
    const std::filesystem::path own;  ///< the owner's file
    std::mutex mutex;
    std::string state;  ///< of the files when they were read
    Values values;
};

}  // namespace BackEnd
