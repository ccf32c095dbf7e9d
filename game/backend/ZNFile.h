#pragma once

#include <string>

namespace ZarvoNet {

/// A file that travels with a request, or that is the answer to one.
struct ZNFile {
    std::string name;  ///< "blob" for a downloaded one
    std::string data;  ///< its bytes
};

}  // namespace ZarvoNet
