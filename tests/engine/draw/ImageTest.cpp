/*
 * Encodes, decodes, turns and resizes small images made in memory. Pixels are addressed from the
 * lower left corner and hold red, green, blue and opacity. The tests on mixing tell apart colour
 * codes, which are averaged as light, and plain numbers, which a true as last argument selects.
 * Decode has to answer every damaged file here with a FormatError.
 */
#include "engine/data/FormatError.h"
#include "engine/draw/Image.h"
#include "engine/math/Vector.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace std::string_literals;

TEST(ImageTest, ComesBackFromItsFiles) {
    Image image(3, 2, {10, 200, 30, 255});
    image.At(0, 1) = {255, 0, 0, 128};
    const Image png = Image::Decode(image.ToPng());
    EXPECT_EQ(png.width(), 3);
    EXPECT_EQ(png.data(), image.data());

    Image large(64, 32, {10, 200, 30, 255});
    // The upper half is red. JPEG loses detail in blocks, so the pixels compared below lie well
    // inside each half and may differ by 4.
    for (int x = 0; x < 64; ++x)
        for (int y = 16; y < 32; ++y) large.At(x, y) = {240, 20, 20, 255};
    const Image jpeg = Image::Decode(large.ToJpeg());
    EXPECT_EQ(jpeg.height(), 32);
    EXPECT_NEAR(jpeg.At(5, 28)[0], 240, 4);
    EXPECT_NEAR(jpeg.At(5, 3)[1], 200, 4);
}

TEST(ImageTest, APhotoStandsUprightHoweverTheCameraWasHeld) {
    Image photo(64, 32, {0, 0, 255, 255});
    // Marks the upper corners, red on the left and green on the right; the two together reveal any
    // turn or mirroring.
    for (int x = 0; x < 16; ++x)
        for (int y = 16; y < 32; ++y) {
            photo.At(x, y) = {255, 0, 0, 255};
            photo.At(48 + x, y) = {0, 255, 0, 255};
        }
    struct Case {
        char hold;
        bool isHigh;
        Vector2 red, green;  // (0, 0) is the lower left corner
    };
    // Where the marks must lie once the image is upright. With 3 the photo is upside down, so red
    // goes from the upper left to the lower right. From 6 on width and height change places.
    for (const auto& [hold, isHigh, red, green] : {Case{1, false, {0, 1}, {1, 1}},
                                                   {2, false, {1, 1}, {0, 1}},
                                                   {3, false, {1, 0}, {0, 0}},
                                                   {6, true, {1, 1}, {1, 0}},
                                                   {7, true, {1, 0}, {1, 1}},
                                                   {8, true, {0, 0}, {0, 1}}})
        for (const bool beginsWithLowest : {false, true}) {
            // The same notes in either byte order, with "_" keeping the place for hold. The suffix
            // s is needed because a plain literal would end at its first zero.
            std::string notes = beginsWithLowest ? "II*\0\x8\0\0\0\x1\0\x12\x1\x3\0\x1\0\0\0_\0\0\0"s
                                                 : "MM\0*\0\0\0\x8\0\x1\x1\x12\0\x3\0\0\0\x1\0_\0\0"s;
            notes[notes.find('_')] = hold;
            std::string file = photo.ToJpeg();
            // Goes in behind the two bytes that begin a JPEG. The length 0x1E is 30: 2 for itself,
            // 6 for "Exif\0\0" and 22 for the notes, so it must change with them. The literal is
            // split because "\x1E" would otherwise swallow the E of "Exif".
            file.insert(2,
                        "\xFF\xE1\0\x1E"
                        "Exif\0\0"s +
                            notes);
            const Image upright = Image::Decode(file);
            ASSERT_EQ(upright.width(), isHigh ? 32 : 64) << int{hold};
            const auto at = [&](const Vector2& corner) {
                // Stays 3 pixels away from the edges: at a width of 64 a corner's 1 means 3 + 57 =
                // 60.
                return upright.At(3 + static_cast<int>(corner.x) * (upright.width() - 7),
                                  3 + static_cast<int>(corner.y) * (upright.height() - 7));
            };
            EXPECT_GT(at(red)[0], 200) << int{hold};
            EXPECT_GT(at(green)[1], 200) << int{hold};
        }
}

TEST(ImageTest, MixesColoursAsLightWhenItIsHalved) {
    Image image(4, 3, {7, 100, 255, 255});
    image.At(0, 0) = image.At(1, 1) = {255, 0, 0, 0};
    image.At(0, 1) = image.At(1, 0) = {0, 0, 0, 255};
    const Image half = image.Halved(false);
    EXPECT_EQ(half.width(), 2);
    EXPECT_EQ(half.height(), 1);
    // Two of the four pixels are red. Half the light of 255 has the code 188, while opacity is
    // averaged as a number: 127.5, rounded to 128. The third row has no partner and is dropped.
    EXPECT_EQ(half.At(0, 0), (Image::Pixel{188, 0, 0, 128}));
    EXPECT_EQ(half.At(1, 0), image.At(2, 0));
    EXPECT_EQ(image.Halved(true).At(0, 0), (Image::Pixel{128, 0, 0, 128}));
    // A side of 1 stays 1, so halving never leaves an empty image.
    EXPECT_EQ(half.Halved(false).Halved(false).data().size(), 1u);
}

TEST(ImageTest, MixesColoursAsLightWhenItsSizeChanges) {
    Image image(2, 1, {255, 0, 0, 255});
    image.At(1, 0) = {0, 255, 0, 0};
    const Image wide = image.Scaled(8, 3, false);
    // The middle of column 1 of 8 lies at 0.375 of the old two columns, before the middle of the
    // first, so nothing of the second is mixed in.
    EXPECT_EQ(wide.At(1, 0), image.At(0, 0));
    EXPECT_EQ(wide.At(6, 2), image.At(1, 0));
    EXPECT_EQ(image.Scaled(1, 3, false).At(0, 1), (Image::Pixel{188, 188, 0, 128}));
    EXPECT_EQ(image.Scaled(1, 3, true).At(0, 1), (Image::Pixel{128, 128, 0, 128}));
}

TEST(ImageTest, RefusesWhatIsNoPicture) {
    const std::string png = Image(20, 20).ToPng(), jpeg = Image(64, 64).ToJpeg();
    std::string huge = png;
    // Turns 20 into 0x7F14 = 32532, far more than the pixel data can fill.
    huge[18] = 0x7f;  // its width
    std::string endless = png;
    endless.insert(33, "\x7F\xFF\xFF\xFFtEXt");  // more than there is, behind the header
    for (const std::string& file :
         {std::string(), std::string("text"), png.substr(0, 40), huge, endless, jpeg.substr(0, 100)})
        EXPECT_THROW(Image::Decode(file), FormatError) << file.size();
}
