#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

namespace BackEnd {

/// How much each network of players may still send for the server to keep. It is far more than a school
/// needs, and comes back steadily, but fills no disk. May be used from any thread.
class Allowances {
public:
    /// Takes bytes off the allowance of the network that an address belongs to. False when it has not that
    /// many; then it keeps what it has. `now` is in milliseconds.
    bool Take(const std::string& address, double bytes, int64_t now);
    /// The same for all addresses that one player may have.
    static std::string NetworkOf(const std::string& address);

private:
    struct Use {
        double bytes = 0;  ///< that have not come back yet
        int64_t time = 0;  ///< when that was so
    };

    void Forget(int64_t now);

    std::mutex mutex;
    std::unordered_map<std::string, Use> uses;
    int64_t nextForgetting = 0;
};

}  // namespace BackEnd
