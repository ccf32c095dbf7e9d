#include "engine/draw/PngFile.h"

#include "engine/data/FormatError.h"

#include <algorithm>
#include <array>
#include <cstdint>

// Texts, colour profiles and unknown chunks may hold anything, also packed, and the library makes room for
// it.
std::string Engine::PngFile::PixelsOf(std::string_view file) {
    constexpr size_t startLength = 8, frameLength = 12;  // of each chunk: its length, its name and a checksum
    constexpr std::array<std::string_view, 8> needed{"IHDR", "PLTE", "tRNS", "gAMA",
                                                     "cHRM", "sRGB", "IDAT", "IEND"};
    std::string kept(file.substr(0, startLength));
    file.remove_prefix(kept.size());
    while (file.size() >= frameLength) {
        size_t length = 0;
        for (const char byte : file.substr(0, 4)) length = length << 8 | static_cast<uint8_t>(byte);
        if (length > file.size() - frameLength) throw FormatError("A PNG picture that is not whole");
        const std::string_view chunk = file.substr(0, length + frameLength);
        if (std::ranges::count(needed, chunk.substr(4, 4))) kept += chunk;
        file.remove_prefix(chunk.size());
    }
    return kept;
}
