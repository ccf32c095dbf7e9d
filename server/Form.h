#pragma once

#include "game/backend/ZNFile.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace BackEnd {

/// What a client sends: the JSON text that all requests have, and files.
struct Form {
    std::string envelope;  ///< the field "json"
    std::vector<ZarvoNet::ZNFile> files;

    /// Reads the body of a request, url-encoded or in parts. None when it is broken, or larger than any
    /// request of the game.
    static std::optional<Form> Read(std::string_view contentType, std::string_view body);
    /// A field of an url-encoded text: "a=1&b=2". Empty when it is missing, none when it is broken.
    static std::optional<std::string> FindField(std::string_view text, std::string_view name);
};

}  // namespace BackEnd
