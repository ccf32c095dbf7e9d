/*
 * Reads pictures from PNG and JPEG files, writes them and changes their size. Decode sends a file
 * to one library or the other; both ways check the size before memory is taken for the pixels and
 * fill the rows from the lowest, and a JPEG photo is then turned as its notes ask. Halved and
 * Scaled mix colours as light through the LightTable, or as plain numbers for data; opacity is a
 * plain number in both cases. Unreadable input raises a FormatError, a failed writing a
 * runtime_error.
 */
#include "engine/draw/Image.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"
#include "engine/draw/LightTable.h"
#include "engine/draw/PngFile.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include <png.h>
#include <turbojpeg.h>

namespace Engine {
namespace {

// In pixels; a picture of 8192 by 8192 takes 256 MiB at four bytes each.
constexpr int longestSide = 8192;

// Both libraries take a negative step from row to row, or a flag, for pictures that begin with the lowest
// row.
constexpr int bytesPerPixel = 4;

// Takes 64 bits so that the unsigned 32-bit sizes of libpng arrive unchanged; after this test they
// fit into an int.
void CheckSize(int64_t width, int64_t height) {
    if (width < 1 || height < 1 || width > longestSide || height > longestSide)
        throw FormatError("The picture has a size that cannot be");
}

// libpng wants the structure cleared and its version set before the first call. The destructor
// frees what reading has allocated, also when an exception leaves the function halfway.
struct PngImage : png_image {
    PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
    ~PngImage() { png_image_free(this); }
};

Image DecodePng(std::string_view whole) {
    const std::string file = PngFile::PixelsOf(whole);
    PngImage png;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
        throw FormatError(std::string("Not a PNG picture: ") + png.message);
    CheckSize(png.width, png.height);
    png.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    if (!png_image_finish_read(&png, nullptr, image.data().data(), -image.width() * bytesPerPixel, nullptr))
        throw FormatError(std::string("A broken PNG picture: ") + png.message);
    return image;
}

using JpegHandle = std::unique_ptr<void, decltype(&tjDestroy)>;

/// A number in a file; 0 when it would go on beyond the end.
size_t NumberAt(std::string_view bytes, size_t place, size_t length, bool beginsWithLowest = false) {
    // The place is tested first, since the subtraction would wrap around for one beyond the end.
    if (place > bytes.size() || length > bytes.size() - place) return 0;
    size_t number = 0;
    for (size_t i = 0; i < length; ++i)
        number = number << 8 | static_cast<uint8_t>(bytes[place + (beginsWithLowest ? length - 1 - i : i)]);
    return number;
}

// Cameras note how they were held, as a number from 1 to 8. It stands in a list of notes, each with its kind
// and its value, in one of the segments before the picture.
size_t FindHold(std::string_view file) {
    using namespace std::string_view_literals;
    constexpr size_t notes = 0xFFE1, picture = 0xFFDA, hold = 0x112, noteLength = 12;
    // Starts behind the two bytes that open the file. A segment has two bytes for its kind and two
    // for its length, which counts itself but not the kind, hence the step of 2 + length.
    for (size_t place = 2, length = 0;; place += 2 + length) {
        const size_t kind = NumberAt(file, place, 2);
        length = NumberAt(file, place + 2, 2);
        // NumberAt gives 0 beyond the end, so a file that is cut short stops here too. 1 means
        // that the photo is upright already.
        if (kind == picture || length < 2) return 1;
        std::string_view segment = file.substr(place + 4, length - 2);
        if (kind != notes || !segment.starts_with("Exif\0\0"sv)) continue;
        segment.remove_prefix(6);
        const bool beginsWithLowest = segment.starts_with("II");
        const auto numberAt = [&](size_t at, size_t size) {
            return NumberAt(segment, at, size, beginsWithLowest);
        };
        // Places count from behind the six bytes removed above. The count has two bytes, which
        // bounds the loop at 65535 notes even in a broken file, and notes beyond the end read as 0
        // and do not match.
        const size_t list = numberAt(4, 4), count = numberAt(list, 2);
        for (size_t note = list + 2; note < list + 2 + count * noteLength; note += noteLength)
            if (numberAt(note, 2) == hold) return numberAt(note + 8, 2);
        return 1;
    }
}

// Holds from 5 to 8 swap width and height; 1 and unknown numbers change nothing. Rows are counted
// from the top here but stored from the lowest, hence the subtractions from the height. With hold
// 6 a photo of 4 by 3 becomes 3 by 4, and its upper left pixel (0, 2) goes to the upper right, (2,
// 3).
Image TurnUpright(Image photo, size_t hold) {
    if (hold < 2 || hold > 8) return photo;
    const bool isOnItsSide = hold > 4;
    const bool isRightFirst = hold == 2 || hold == 3 || hold == 6 || hold == 7;
    const bool isLowestFirst = hold == 3 || hold == 4 || hold == 7 || hold == 8;
    const int width = photo.width(), height = photo.height();
    Image upright(isOnItsSide ? height : width, isOnItsSide ? width : height);
    for (int row = 0; row < height; ++row)  // from the top
        for (int column = 0; column < width; ++column) {
            const int right = isOnItsSide ? row : column, down = isOnItsSide ? column : row;
            upright.At(isRightFirst ? upright.width() - 1 - right : right,
                       isLowestFirst ? down : upright.height() - 1 - down) =
                photo.At(column, height - 1 - row);
        }
    return upright;
}

Image DecodeJpeg(std::string_view file) {
    const JpegHandle handle(tjInitDecompress(), &tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width, height, sampling, colours;
    if (tjDecompressHeader3(handle.get(), bytes, file.size(), &width, &height, &sampling, &colours) != 0)
        throw FormatError("Neither a PNG nor a JPEG picture");
    CheckSize(width, height);
    Image image(width, height);
    if (tjDecompress2(handle.get(), bytes, file.size(), image.data().front().data(), width, 0, height,
                      TJPF_RGBA, TJFLAG_BOTTOMUP) != 0)
        throw FormatError(std::string("A broken JPEG picture: ") + tjGetErrorStr2(handle.get()));
    return TurnUpright(std::move(image), FindHold(file));
}

// For a column or row of a scaled picture the old ones beside it.
struct Source {
    static constexpr uint32_t all = 256;
    int first, second;
    uint32_t share;  ///< of `all`, that the second one has
};

// Compares the middles of pixels, hence the halves. From 2 pixels to 4 the places are -0.25, 0.25,
// 0.75 and 1.25; the clamp makes the outer ones 0 and 1, and the second pixel gets 0, 64, 192 and
// 0 of 256. At the last pixel both sources are the same, so nothing is read beyond the edge.
std::vector<Source> FindSources(int count, int oldCount) {
    std::vector<Source> sources;
    const float step = static_cast<float>(oldCount) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const float place =
            std::clamp((static_cast<float>(i) + 0.5f) * step - 0.5f, 0.0f, static_cast<float>(oldCount - 1));
        const int first = static_cast<int>(place);
        sources.push_back({first, std::min(first + 1, oldCount - 1),
                           static_cast<uint32_t>((place - static_cast<float>(first)) * Source::all + 0.5f)});
    }
    return sources;
}

}  // namespace

Image::Image(int width, int height, const Pixel& colour)
    : columns(width),
      rows(height),
      pixels(static_cast<size_t>(width) * static_cast<size_t>(height), colour) {}

Image Image::Halved(bool isData) const {
    const LightTable& table = LightTable::Get();
    Image half(std::max(columns / 2, 1), std::max(rows / 2, 1));
    // Steps to the neighbours, 0 where there is only one column or row, so that a pixel then mixes
    // with itself. With an odd number above 1 the last column or row is left out: 5 columns become
    // 2, made from the first 4.
    const int right = columns > 1, above = rows > 1 ? columns : 0;
    const auto mixNumbers = [](uint8_t a, uint8_t b, uint8_t c, uint8_t d) {
        return static_cast<uint8_t>((a + b + c + d + 2) / 4);
    };
    const auto mixLight = [&light = table.toLight, &code = table.toCode](uint8_t a, uint8_t b, uint8_t c,
                                                                         uint8_t d) {
        // Adding 2 rounds to the nearest. Four times the most light gives (32768 + 2) / 4 = 8192,
        // which is the last entry of the table.
        return code[(light[a] + light[b] + light[c] + light[d] + 2u) / 4];
    };
    const auto mix = [&](const auto& mixColours) {
        Pixel* mixed = half.pixels.data();
        for (int y = 0; y < half.rows; ++y) {
            const Pixel* from = &At(0, 2 * y);
            for (int x = 0; x < half.columns; ++x, ++mixed, from += 2) {
                const Pixel &a = from[0], &b = from[right], &c = from[above], &d = from[above + right];
                for (size_t i = 0; i < 3; ++i) (*mixed)[i] = mixColours(a[i], b[i], c[i], d[i]);
                (*mixed)[3] = mixNumbers(a[3], b[3], c[3], d[3]);
            }
        }
    };
    isData ? mix(mixNumbers) : mix(mixLight);
    return half;
}

Image Image::Scaled(int width, int height, bool isData) const {
    if (width == columns && height == rows) return *this;
    if (2 * width == columns && 2 * height == rows) return Halved(isData);

    constexpr uint32_t all = Source::all;
    const std::vector<Source> across = FindSources(width, columns), up = FindSources(height, rows);
    const LightTable& table = LightTable::Get();
    Image scaled(width, height);
    Pixel* mixed = scaled.pixels.data();
    for (const Source& y : up) {
        const Pixel *lower = &At(0, y.first), *upper = &At(0, y.second);
        for (const Source& x : across) {
            // Mixes along both rows, then between them. The shares multiply to 256 * 256 = 65536,
            // and half of that is added to round. With light of at most 8192 the sum stays near
            // 2^29, so 32 bits are enough; a larger mostLight would have to respect that.
            const auto mix = [&](size_t i, const auto& valueOf) {
                const auto along = [&](const Pixel* row) {
                    return valueOf(row[x.first][i]) * (all - x.share) + valueOf(row[x.second][i]) * x.share;
                };
                return (along(lower) * (all - y.share) + along(upper) * y.share + all * all / 2) /
                       (all * all);
            };
            const auto number = [](uint8_t value) -> uint32_t { return value; };
            const auto light = [&table](uint8_t code) -> uint32_t { return table.toLight[code]; };
            for (size_t i = 0; i < 3; ++i)
                (*mixed)[i] = isData ? static_cast<uint8_t>(mix(i, number)) : table.toCode[mix(i, light)];
            (*mixed++)[3] = static_cast<uint8_t>(mix(3, number));
        }
    }
    return scaled;
}

std::shared_ptr<Image> Image::LoadAsset(const std::string& file) {
    return std::make_shared<Image>(Decode(ReadFile(file)));
}

Image Image::Decode(std::string_view file) {
    return file.starts_with("\x89PNG") ? DecodePng(file) : DecodeJpeg(file);
}

std::string Image::ToPng() const {
    PngImage png;
    png.width = static_cast<png_uint_32>(columns);
    png.height = static_cast<png_uint_32>(rows);
    png.format = PNG_FORMAT_RGBA;
    // An upper bound for the file, so one attempt at writing is enough; the call then sets size to
    // what it used, and the rest is cut off.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(size, 0);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, pixels.data(), -columns * bytesPerPixel,
                                   nullptr))
        throw std::runtime_error(std::string("Cannot write a PNG picture: ") + png.message);
    file.resize(size);
    return file;
}

std::string Image::ToJpeg(int quality) const {
    const JpegHandle handle(tjInitCompress(), &tjDestroy);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const int result = tjCompress2(handle.get(), pixels.front().data(), columns, 0, rows, TJPF_RGBA, &bytes,
                                   &size, TJSAMP_444, quality, TJFLAG_BOTTOMUP);
    // The library allocates the bytes because the pointer starts as null. They get their owner
    // before the result is tested, so they are freed on failure as well.
    const std::unique_ptr<unsigned char, decltype(&tjFree)> owner(bytes, &tjFree);
    if (result != 0)
        throw std::runtime_error(std::string("Cannot write a JPEG picture: ") + tjGetErrorStr2(handle.get()));
    return std::string(reinterpret_cast<const char*>(bytes), size);
}

}  // namespace Engine
