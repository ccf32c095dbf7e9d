#pragma once

#include <memory>

namespace Engine {

/// Holds something back for as long as anybody keeps what Take gave him, be it input or offers.
class Veto {
public:
    [[nodiscard]] std::shared_ptr<const void> Take() {
        auto taken = latest.lock();
        if (!taken) latest = taken = std::make_shared<char>();
        return taken;
    }
    bool isTaken() const { return !latest.expired(); }

private:
    std::weak_ptr<const void> latest;
};

}  // namespace Engine
