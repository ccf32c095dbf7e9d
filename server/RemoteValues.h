#pragma once

#include "engine/data/OrderedMap.h"

#include <mutex>
#include <string>

namespace BackEnd {

/// The values that the server sets for all games. They stand in assets/data/RemoteConfiguration.json, which
/// may be changed while the server runs. May be used from any thread.
class RemoteValues {
public:
    using Values = Engine::OrderedMap<std::string, std::string>;

    Values Give();
    /// Reads as much of a file as can be read, if it has a line for each value; the log names the others.
    static Values Read(const std::string& text);

private:
    std::mutex mutex;
    std::string state;  ///< of the file when it was read
    Values values;
};

}  // namespace BackEnd
