/*
 * Paints the surfaces of a bike and of a garment into small images and compares the pixels.
 * One-pixel source images make each result uniform, so that a single expected pixel describes the
 * whole image. Only the mud varies over the picture and is counted instead.
 */
#include "game/graphics/BikeSurface.h"
#include "game/graphics/GearSurface.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::shared_ptr<Image> Plain(const Image::Pixel& colour) {
    return std::make_shared<Image>(1, 1, colour);
}

void ExpectPlain(const Image& painted, const Image::Pixel& expected) {
    // Callers paint 8 by 4 pixels, hence 32. Each channel may be off by 1 for rounding.
    ASSERT_EQ(painted.data().size(), 32u);
    for (const Image::Pixel& pixel : painted.data())
        for (size_t channel = 0; channel < 4; ++channel) ASSERT_NEAR(pixel[channel], expected[channel], 1);
}

constexpr Colour orange{0.8f, 0.4f, 0.2f, 1};

}  // namespace

TEST(SurfaceTest, ABikesPartTakesItsColourWhereItIsPaintedAndADecalOverIt) {
    BikeSurface surface{.base = Plain({255, 255, 255, 255}), .baseColor = orange, .roughnessFactor = 0.2f};
    // Orange times white gives 0.8 * 255 = 204, 102 and 51. Alpha carries the roughness, 0.2 * 255
    // = 51.
    ExpectPlain(surface.Paint(8, 4), {204, 102, 51, 51});
    surface.decal = Plain({255, 255, 255, 255});
    surface.decalColor = {0, 1, 0, 1};
    ExpectPlain(surface.Paint(8, 4), {0, 255, 0, 51});
    // With an alpha of 0 the base keeps its own colour, free of tint and decal, and the red of the
    // roughness map replaces the factor.
    surface.base = Plain({10, 20, 30, 0});
    surface.roughness = Plain({100, 0, 0, 255});
    ExpectPlain(surface.Paint(8, 4), {10, 20, 30, 100});
}

TEST(SurfaceTest, MudCoversADirtyPartFromBelow) {
    const BikeSurface surface{.baseColor = Colour::white, .dirtiness = 0.5f};
    const Image painted = surface.Paint(64, 64);
    int lower = 0, upper = 0;
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) (y < 32 ? lower : upper) += painted.At(x, y)[2] < 128;
    EXPECT_GT(upper, 0);
    EXPECT_GT(lower, 2 * upper);
}

TEST(SurfaceTest, AGarmentTakesItsColoursByItsMaskThenFoldsAndAPattern) {
    GearSurface surface{.base = Plain({255, 255, 255, 255}),
                        .mask = Plain({255, 0, 0, 255}),
                        .cloth = Plain({51, 128, 0, 255}),
                        .primaryColor = orange,
                        .secondaryColor = {0, 0, 1, 1}};
    ExpectPlain(surface.Paint(8, 4), {204, 102, 51, 51});
    surface.mask = Plain({0, 255, 0, 255});
    ExpectPlain(surface.Paint(8, 4), {0, 0, 255, 51});
    // Green holds the folds: 128 leaves the colour as it is, 64 halves it, and 255 becomes 128.
    surface.cloth = Plain({51, 64, 0, 255});
    ExpectPlain(surface.Paint(8, 4), {0, 0, 128, 51});
    surface.pattern = Plain({0, 0, 0, 255});
    surface.patternColor = {1, 0, 0, 1};
    ExpectPlain(surface.Paint(8, 4), {128, 0, 0, 51});
}
