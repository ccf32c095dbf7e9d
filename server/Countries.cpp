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
        std::vector<std::string> cells(3);
        for (int line = 1; reader.ReadNextLine(cells); ++line) {
            try {
                ranges.push_back({Read(cells[0]), Read(cells[1]), cells[2]});
            } catch (const std::exception&) {
                const bool isRange = line > 1 && !cells[0].empty();  // else a heading, or nothing
                // One bad line gives up the whole table: the outer catch clears the ranges read so
                // far.
                if (isRange) throw std::runtime_error("no addresses in line " + std::to_string(line));
            }
        }
        std::ranges::sort(ranges, {}, &Range::first);
    } catch (const std::exception& error) {
        Engine::Log::Error(table.string() + " cannot be read: " + error.what());
        ranges.clear();
    }
}

std::string Countries::Find(std::string_view address) const {
    boost::system::error_code isNoAddress;
    ip::make_address(std::string(address), isNoAddress);
    if (isNoAddress) return {};
    const Address wanted = Read(address);
    const auto next = std::ranges::upper_bound(ranges, wanted, {}, &Range::first);
    return next == ranges.begin() || std::prev(next)->last < wanted ? "" : std::prev(next)->country;
}

Countries::Address Countries::Read(std::string_view text) {
    const ip::address address = ip::make_address(std::string(text));
    return address.is_v4() ? ip::make_address_v6(ip::v4_mapped, address.to_v4()) : address.to_v6();
}

}  // namespace BackEnd
