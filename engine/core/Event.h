#pragma once

#include "engine/core/Component.h"

#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace Engine {

/// Something that others want to hear of: a click, a changed value. Handlers run in the order added; those of a
/// component are dropped with it. Handlers may add and remove others while they run.
template <class... Arguments>
class Event {
public:
    using Handler = std::function<void(Arguments...)>;

    void Add(Handler handler) { entries.push_back({std::nullopt, std::move(handler)}); }
    void Add(Component& owner, Handler handler) { entries.push_back({owner, std::move(handler)}); }
    void Remove(const Component& owner) {
        std::erase_if(entries, [&](const Entry& entry) { return entry.owner && *entry.owner == &owner; });
    }
    void Clear() { entries.clear(); }
    bool isEmpty() const { return entries.empty(); }

    void operator()(Arguments... arguments) const { Run(std::vector(entries), arguments...); }
    /// Runs the handlers and forgets them; what they add waits for the next time.
    void RunOnce(Arguments... arguments) { Run(std::exchange(entries, {}), arguments...); }

private:
    struct Entry {
        std::optional<Ref<Component>> owner;
        Handler handler;
    };

    static void Run(const std::vector<Entry>& handlers, Arguments... arguments) {
        for (const Entry& entry : handlers)
            if (!entry.owner || *entry.owner) entry.handler(arguments...);
    }

    std::vector<Entry> entries;
};

}  // namespace Engine
