/*
 * Decides from its bytes whether a file may be a player's picture. Cheap checks on length, opening
 * bytes and both sides come first, and PngFile judges the rest.
 */
#include "game/backend/AvatarFile.h"

#include "engine/data/FormatError.h"
#include "engine/draw/PngFile.h"

#include <cstdint>

bool ZarvoNet::AvatarFile::IsPossible(std::string_view file) {
    constexpr std::string_view start("\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR", 16);
    const auto isSidePossible = [&](size_t position) {
        uint32_t side = 0;
        // The highest byte comes first: 0, 0, 4, 0 gives 4 * 256 = 1024, which is just allowed.
        for (const char byte : file.substr(position, 4)) side = side << 8 | static_cast<uint8_t>(byte);
        return side >= 1 && side <= longestSide;
    };
    // The length must be checked first: the two sides end at byte 24, and substr throws when it
    // starts beyond the end.
    if (file.size() < 24 || file.size() > mostBytes || !file.starts_with(start) || !isSidePossible(16) ||
        !isSidePossible(20))
        return false;
    try {
        Engine::PngFile::PixelsOf(file);
        return true;
    } catch (const Engine::FormatError&) {
        return false;
    }
}
