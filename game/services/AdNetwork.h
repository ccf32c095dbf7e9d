#pragma once

#include "engine/core/Promise.h"

#include <string>

/// Where advertisements come from. What it shows covers the whole screen.
class AdNetwork {
public:
    virtual ~AdNetwork() = default;

    /// Fetches the next one for a unit, which is a kind of place for them. Rejected when there is none.
    virtual Engine::Promise<> Load(const std::string& adUnitId) = 0;
    virtual bool IsReady(const std::string& adUnitId) const = 0;
    /// Resolved when the player has closed it: whether he has seen enough of it to be rewarded. Rejected when
    /// it could not be shown. The placement tells where in the game that was.
    virtual Engine::Promise<bool> Show(const std::string& adUnitId, const std::string& placement) = 0;
    /// Takes away what it shows.
    virtual void Hide() = 0;
};
