#include "server/Allowances.h"

#include <algorithm>
#include <cmath>

#include <boost/asio/ip/address.hpp>

namespace BackEnd {
namespace {

constexpr int64_t hour = 3'600'000;  // in milliseconds

}  // namespace

bool Allowances::Take(const std::string& address, double amount, int64_t now) {
    if (address.empty()) return true;
    const std::lock_guard lock(mutex);
    if (now >= nextForgetting) Forget(now);
    Use& use = uses[NetworkOf(address)];
    use = {UsedOf(use, now), now};
    if (use.amount + amount > most) return false;
    use.amount += amount;
    return true;
}

bool Allowances::Has(const std::string& address, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    const auto use = uses.find(NetworkOf(address));
    return use == uses.end() || UsedOf(use->second, now) + amount <= most;
}

int64_t Allowances::WaitFor(const std::string& address, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    const auto use = uses.find(NetworkOf(address));
    const double surplus = use == uses.end() ? 0 : UsedOf(use->second, now) + amount - most;
    return static_cast<int64_t>(std::ceil(std::max(surplus, 0.0) / inHour * hour));
}

void Allowances::GiveBack(const std::string& address, double amount, int64_t now) {
    const std::lock_guard lock(mutex);
    const auto use = uses.find(NetworkOf(address));
    if (use != uses.end()) use->second = {std::max(UsedOf(use->second, now) - amount, 0.0), now};
}

double Allowances::UsedOf(const Use& use, int64_t now) const {
    const auto duration = static_cast<double>(std::max<int64_t>(now - use.time, 0));
    return std::max(use.amount - duration * inHour / hour, 0.0);
}

// Whoever has one address of the newer kind has the other 2^64 of its network, too.
std::string Allowances::NetworkOf(const std::string& text) {
    boost::system::error_code isNoAddress;
    const auto address = boost::asio::ip::make_address(text, isNoAddress);
    if (isNoAddress || address.is_v4()) return text;
    const auto bytes = address.to_v6().to_bytes();
    return {bytes.begin(), bytes.begin() + 8};
}

void Allowances::Forget(int64_t now) {
    nextForgetting = now + hour;
    std::erase_if(uses, [&](const auto& entry) { return UsedOf(entry.second, now) == 0; });
}

}  // namespace BackEnd
