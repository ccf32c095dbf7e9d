#include "server/Countries.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/foundation/CSVReader.h"

#include <algorithm>

#include <boost/asio/ip/address.hpp>

namespace BackEnd {

namespace ip = boost::asio::ip;

Countries::Countries(const std::filesystem::path& table) {
    if (!exists(table)) return;
    try {
        CSVReader reader(Engine::ReadFile(table));
        std::vector<std::string> cells(20);  // some tables tell more of each range
        int strange = 0;                     // the first line that is no range
        for (int line = 1; reader.ReadNextLine(cells); ++line) {
            const auto first = Read(cells[0]), last = Read(cells[1]);
            if (first && last)
                ranges.push_back({*first, *last, cells[2]});
            else if (strange == 0 && !cells[0].empty())
                strange = line;
        }
        if (strange > 0)
            Engine::Log::Error(table.string() + ": line " + std::to_string(strange) +
                               " cannot be read. Ranges that can: " + std::to_string(ranges.size()));
        std::ranges::sort(ranges, {}, &Range::first);
    } catch (const std::exception& error) {
        Engine::Log::Error(table.string() + " cannot be read: " + error.what());
        ranges.clear();
    }
}

std::string Countries::Find(std::string_view address) const {
    const auto wanted = Read(address);
    if (!wanted) return {};
    const auto next = std::ranges::upper_bound(ranges, *wanted, {}, &Range::first);
    return next == ranges.begin() || std::prev(next)->last < *wanted ? "" : std::prev(next)->country;
}

std::optional<Countries::Address> Countries::Read(std::string_view text) {
    boost::system::error_code isNoAddress;
    const ip::address address = ip::make_address(std::string(text), isNoAddress);
    if (isNoAddress) return {};
    return address.is_v4() ? ip::make_address_v6(ip::v4_mapped, address.to_v4()) : address.to_v6();
}

}  // namespace BackEnd
