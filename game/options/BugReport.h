#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Texture.h"

#include <array>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace Engine::Log {
struct Entry;
}

/// What somebody tells of a fault.
struct BugReport {
    static constexpr size_t mostScreenshots = 10;

    std::string title, expected, actual, steps, description;
    std::vector<std::shared_ptr<Engine::Texture>> screenshots;

    bool isEmpty() const;
    /// To the server, with the newest lines of the log.
    Engine::Promise<> Send(Engine::Component& listener) const;

    /// The newest entry first, without passwords and their like.
    static std::string Write(const std::deque<Engine::Log::Entry>& log);
};
