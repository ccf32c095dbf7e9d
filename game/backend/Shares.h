#pragma once

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

#include <string>
#include <vector>

namespace ZarvoNet {

/// What each device of a player has added to some numbers that only grow. So they add up, however often and
/// in whatever order the devices hear of each other. A record keeps it beside the numbers themselves.
struct Shares {
    using Numbers = std::vector<double>;

    Engine::OrderedMap<std::string, Numbers> byDevice;

    /// The numbers are more than all devices have told: the rest was added here, since the last time.
    void AddWhatIsNew(const Numbers& numbers);
    /// The same, but nobody knows on which device. That holds for numbers from before there were shares.
    void AddWhatIsOld(const Numbers& numbers) { Add("", numbers); }
    void Join(const Shares& other);
    Numbers Sum() const;

    ENGINE_DESCRIBE(Shares, (), byDevice)

private:
    void Add(const std::string& device, const Numbers& numbers);
};

}  // namespace ZarvoNet
