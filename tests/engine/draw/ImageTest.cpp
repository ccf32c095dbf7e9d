#include "engine/data/FormatError.h"
#include "engine/draw/Image.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(ImageTest, ComesBackFromItsFiles) {
    Image image(3, 2, {10, 200, 30, 255});
    image.At(0, 1) = {255, 0, 0, 128};
    const Image png = Image::Decode(image.ToPng());
    EXPECT_EQ(png.width(), 3);
    EXPECT_EQ(png.data(), image.data());

    Image large(64, 32, {10, 200, 30, 255});
    for (int x = 0; x < 64; ++x)
        for (int y = 16; y < 32; ++y) large.At(x, y) = {240, 20, 20, 255};
    const Image jpeg = Image::Decode(large.ToJpeg());
    EXPECT_EQ(jpeg.height(), 32);
    EXPECT_NEAR(jpeg.At(5, 28)[0], 240, 4);
    EXPECT_NEAR(jpeg.At(5, 3)[1], 200, 4);
}

TEST(ImageTest, RefusesWhatIsNoPicture) {
    const std::string png = Image(20, 20).ToPng(), jpeg = Image(64, 64).ToJpeg();
    std::string huge = png;
    huge[18] = 0x7f;  // its width
    for (const std::string& file :
         {std::string(), std::string("text"), png.substr(0, 40), huge, jpeg.substr(0, 100)})
        EXPECT_THROW(Image::Decode(file), FormatError) << file.size();
}
