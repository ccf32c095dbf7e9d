#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

namespace BackEnd {

/// How much of something each player may still have, and the new ones of each network together: see
/// Call::bearer. It is far more than anybody needs, and comes back steadily. May be used from any thread.
class Allowances {
public:
    /// `most` at once, of which so much comes back in an hour.
    Allowances(double mostAtOnce, double backInHour) : most(mostAtOnce), inHour(backInHour) {}

    /// Takes an amount off the allowance of the network that an address belongs to. False when it has not
    /// that much; then it keeps what it has. Who has no address has no bounds. `now` is in milliseconds.
    bool Take(const std::string& address, double amount, int64_t now);
    bool Has(const std::string& address, double amount, int64_t now);
    /// In how many milliseconds he has that much.
    int64_t WaitFor(const std::string& address, double amount, int64_t now);
    /// Takes back what Take has taken off.
    void GiveBack(const std::string& address, double amount, int64_t now);
    /// The same for all addresses that one player may have.
    static std::string NetworkOf(const std::string& address);

private:
    struct Use {
        double amount = 0;  ///< that has not come back yet
        int64_t time = 0;   ///< when that was so
    };

    double UsedOf(const Use& use, int64_t now) const;
    void Forget(int64_t now);

    const double most, inHour;
    std::mutex mutex;
    std::unordered_map<std::string, Use> uses;
    int64_t nextForgetting = 0;
};

/// All that is bounded so. What does not come into being takes nothing off.
struct AllAllowances {
    Allowances database{1 << 30, 200 << 20};  ///< bytes by which it grows
    Allowances reports{1 << 30, 200 << 20};   ///< bytes of what is kept beside it
    Allowances tracks{10, 30};                ///< that are published; each pushes others off the newest
    Allowances refusals{200, 200};            ///< that the log tells of
    Allowances desertions{6, 60};             ///< of an opponent in versus, see FindOpponent
    Allowances idleRacers{40, 60};            ///< whose opponents ride alone so far, see AwaitRun
};

}  // namespace BackEnd
