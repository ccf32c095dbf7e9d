/*
 * Lets counters that only grow be merged between devices without counting anything twice. Each
 * device has its own share, the total is the sum of the shares, and Join takes the larger value
 * within each share, so joining the same copy again changes nothing.
 */
#include "game/backend/Shares.h"

#include "game/foundation/RandomExt.h"

#include <algorithm>

namespace ZarvoNet {

void Shares::AddWhatIsNew(const Numbers& numbers) {
    Add(RandomExt::DeviceIdentifier(), numbers);
}

void Shares::Add(const std::string& device, const Numbers& numbers) {
    constexpr double smallest = 0.001;  // less is the error of a sum
    const Numbers known = Sum();
    // With shares that sum to 5, a number of 8 adds 3 to this device's share; one of 5 or less
    // adds nothing, so shares never shrink.
    for (size_t i = 0; i < numbers.size(); ++i) {
        const double more = numbers[i] - (i < known.size() ? known[i] : 0);
        if (!(more > smallest)) continue;
        Numbers& share = byDevice[device];
        share.resize(numbers.size());
        share[i] += more;
    }
}

void Shares::Join(const Shares& other) {
    for (const auto& [device, theirs] : other.byDevice) {
        Numbers& share = byDevice[device];
        share.resize(std::max(share.size(), theirs.size()));
        for (size_t i = 0; i < theirs.size(); ++i) share[i] = std::max(share[i], theirs[i]);
    }
}

Shares::Numbers Shares::Sum() const {
    Numbers sum;
    for (const auto& [device, share] : byDevice) {
        sum.resize(std::max(sum.size(), share.size()));
        for (size_t i = 0; i < share.size(); ++i) sum[i] += share[i];
    }
    return sum;
}

}  // namespace ZarvoNet
