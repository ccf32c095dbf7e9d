/*
 * Remembers for each network and each signed-in player how much was used, lets that shrink
 * steadily with time, and refuses an amount that either has no room for. Take, WaitFor and
 * GiveBack lock the mutex before they call FindWait or Change, which rely on it. No timer runs:
 * what has come back is worked out when an entry is read or changed.
 */
#include "server/Allowances.h"

#include <algorithm>
#include <cmath>

#include <boost/asio/ip/address.hpp>

namespace BackEnd {
namespace {

constexpr int64_t hour = 3'600'000;  // in milliseconds

}  // namespace

bool Allowances::Take(const Sender& sender, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    // Check and change share one lock, or two threads could both spend the same rest.
    if (FindWait(sender, amount, now) > 0) return false;
    Change(sender, amount, now);
    return true;
}

int64_t Allowances::WaitFor(const Sender& sender, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    return FindWait(sender, amount, now);
}

void Allowances::GiveBack(const Sender& sender, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    Change(sender, -amount, now);
}

int64_t Allowances::FindWait(const Sender& sender, double amount, int64_t now) const {
    if (sender.address.empty()) return 0;
    const int64_t ofNetwork = networks.WaitFor(NetworkOf(sender.address), amount, now);
    return sender.userId.empty() ? ofNetwork
                                 : std::max(ofNetwork, players.WaitFor(sender.userId, amount, now));
}

void Allowances::Change(const Sender& sender, double amount, int64_t now) {
    if (sender.address.empty()) return;
    networks.Change(NetworkOf(sender.address), amount, now);
    if (!sender.userId.empty()) players.Change(sender.userId, amount, now);
    if (now < nextForgetting) return;
    nextForgetting = now + hour;
    networks.Forget(now);
    players.Forget(now);
}

double Allowances::Uses::UsedOf(const Use& use, int64_t now) const {
    const auto duration = static_cast<double>(std::max<int64_t>(now - use.time, 0));
    // With 60 back in an hour, 40 used have become 10 after 30 minutes.
    return std::max(use.amount - duration * bound.backInHour / hour, 0.0);
}

int64_t Allowances::Uses::WaitFor(const std::string& who, double amount, int64_t now) const {
    const auto use = all.find(who);
    const double surplus = (use == all.end() ? 0 : UsedOf(use->second, now)) + amount - bound.atOnce;
    // With 40 at once and 60 back in an hour, 35 used and 10 wanted make a surplus of 5, a wait of
    // 300000 ms. Rounding up keeps a tiny surplus from reading as no wait.
    return static_cast<int64_t>(std::ceil(std::max(surplus, 0.0) / bound.backInHour * hour));
}

void Allowances::Uses::Change(const std::string& who, double amount, int64_t now) {
    Use& use = all[who];
    use = {std::max(UsedOf(use, now) + amount, 0.0), now};
}

void Allowances::Uses::Forget(int64_t now) {
    // A missing entry counts as nothing used, so dropping these changes no answer.
    std::erase_if(all, [&](const auto& entry) { return UsedOf(entry.second, now) == 0; });
}

// Whoever has one address of the newer kind has the other 2^64 of its network, too.
std::string Allowances::NetworkOf(const std::string& text) {
    boost::system::error_code isNoAddress;
    const auto address = boost::asio::ip::make_address(text, isNoAddress);
    // IPv4 addresses and text that is no address are their own key; for IPv6 it is the first 8
    // bytes, raw and not printable.
    if (isNoAddress || address.is_v4()) return text;
    const auto bytes = address.to_v6().to_bytes();
    return {bytes.begin(), bytes.begin() + 8};
}

}  // namespace BackEnd
