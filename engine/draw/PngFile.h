#pragma once

#include <string>
#include <string_view>

/// PNG files from anywhere.
namespace Engine::PngFile {

/// The same file without all that its pixels do not need. Raises a FormatError when one of its parts would be
/// longer than the file.
std::string PixelsOf(std::string_view file);

}  // namespace Engine::PngFile
