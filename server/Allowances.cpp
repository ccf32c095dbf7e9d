#include "server/Allowances.h"

#include <algorithm>

#include <boost/asio/ip/address.hpp>

namespace BackEnd {
namespace {

constexpr double mostBytes = 1 << 30;
constexpr double bytesInHour = 200 << 20;  // that come back
constexpr int64_t hour = 3'600'000;        // in milliseconds

double BytesBack(int64_t duration) {
    return static_cast<double>(std::max<int64_t>(duration, 0)) * bytesInHour / hour;
}

}  // namespace

bool Allowances::Take(const std::string& address, double bytes, int64_t now) {
    const std::lock_guard lock(mutex);
    if (now >= nextForgetting) Forget(now);
    Use& use = uses[NetworkOf(address)];
    use = {std::max(use.bytes - BytesBack(now - use.time), 0.0), now};
    if (use.bytes + bytes > mostBytes) return false;
    use.bytes += bytes;
    return true;
}

// Whoever has one address of the newer kind has the other 2^64 of its network, too.
std::string Allowances::NetworkOf(const std::string& text) {
    boost::system::error_code isNoAddress;
    const auto address = boost::asio::ip::make_address(text, isNoAddress);
    if (isNoAddress || address.is_v4()) return text;
    const auto bytes = address.to_v6().to_bytes();
    return address.to_v6().is_v4_mapped() ? text : std::string(bytes.begin(), bytes.begin() + 8);
}

void Allowances::Forget(int64_t now) {
    nextForgetting = now + hour;
    std::erase_if(uses, [&](const auto& entry) {
        const Use& use = entry.second;
        return use.bytes <= BytesBack(now - use.time);
    });
}

}  // namespace BackEnd
