#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include <boost/asio/ip/address_v6.hpp>

namespace BackEnd {

/// Which country an address of the internet belongs to. Whoever runs a server for others puts the table into
/// its data folder: a line for each range, as "2.16.0.0,2.16.5.255,SE".
class Countries {
public:
    /// Without the file nobody knows any.
    explicit Countries(const std::filesystem::path& table);

    /// As two capital letters; empty when nobody knows.
    std::string Find(std::string_view address) const;

private:
    using Address = boost::asio::ip::address_v6;  // also of the older kind
    struct Range {
        Address first, last;
        std::string country;
    };

    static Address Read(std::string_view text);

    std::vector<Range> ranges;  ///< in their order
};

}  // namespace BackEnd
