#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

namespace BackEnd {

/// Who answers for what is sent.
struct Sender {
    std::string userId;   ///< empty for who has not signed in
    std::string address;  ///< empty for whoever has no bounds
};

/// How much of something each player may still have, and all of a network together: anybody can make hundreds
/// of new accounts. It is far more than players or a school of them need, and comes back steadily. May be
/// used from any thread.
class Allowances {
public:
    struct Bound {
        double atOnce;
        double backInHour;
    };

    Allowances(Bound ofNetwork, Bound ofPlayer) : networks{ofNetwork, {}}, players{ofPlayer, {}} {}
    explicit Allowances(Bound ofNetwork) : Allowances(ofNetwork, ofNetwork) {}

    /// Takes an amount off the allowances of a sender. False when one of them has not that much; then both
    /// keep what they have. `now` is in milliseconds.
    bool Take(const Sender& sender, double amount, int64_t now);
    bool Has(const Sender& sender, double amount, int64_t now) { return WaitFor(sender, amount, now) == 0; }
    /// In how many milliseconds he has that much.
    int64_t WaitFor(const Sender& sender, double amount, int64_t now);
    /// Takes back what Take has taken off.
    void GiveBack(const Sender& sender, double amount, int64_t now);
    /// The same for all addresses that one player may have.
    static std::string NetworkOf(const std::string& address);

private:
    struct Use {
        double amount = 0;  ///< that has not come back yet
        int64_t time = 0;   ///< when that was so
    };
    struct Uses {
        Bound bound;
        std::unordered_map<std::string, Use> all;  ///< by who has used something lately

        double UsedOf(const Use& use, int64_t now) const;
        int64_t WaitFor(const std::string& who, double amount, int64_t now) const;
        void Change(const std::string& who, double amount, int64_t now);
        void Forget(int64_t now);
    };

    // For who holds the mutex.
    int64_t FindWait(const Sender& sender, double amount, int64_t now) const;
    void Change(const Sender& sender, double amount, int64_t now);

    std::mutex mutex;
    Uses networks, players;
    int64_t nextForgetting = 0;
};

/// All that is bounded so. What does not come into being takes nothing off.
struct AllAllowances {
    Allowances database{{1 << 30, 200 << 20}};  ///< bytes by which it grows
    Allowances reports{{1 << 30, 200 << 20}};   ///< bytes of what is kept beside it
    Allowances tracks{{100, 100}, {10, 30}};    ///< that are published; each pushes others off the newest
    Allowances refusals{{200, 200}};            ///< that the log tells of
    Allowances desertions{{40, 60}, {6, 60}};   ///< of an opponent in versus, see FindOpponent
    Allowances idleRacers{{40, 60}};            ///< whose opponents ride alone so far, see AwaitRun
};

}  // namespace BackEnd
