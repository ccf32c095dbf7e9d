/*
 * Compares the engine's own mathematical functions with those of the standard library, over
 * several turns in both directions and at the special cases.
 */
#include "engine/math/Portable.h"

#include <cmath>
#include <utility>

#include <gtest/gtest.h>

TEST(Portable, AgreesWithTheMathematicians) {
    for (int i = -4000; i <= 4000; ++i) {
        const double x = i * 0.00731;
        EXPECT_NEAR(Engine::Sin(x), std::sin(x), 1e-15) << x;
        EXPECT_NEAR(Engine::Cos(x), std::cos(x), 1e-15) << x;
        // Stays within -5 and 5, so that y / 5 below is valid for Acos and Asin.
        const double y = std::cos(x * 3) * 5;
        EXPECT_NEAR(Engine::Atan2(y, x), std::atan2(y, x), 2e-15) << y << ' ' << x;
        EXPECT_NEAR(Engine::Acos(y / 5), std::acos(y / 5), 2e-15) << y / 5;
        EXPECT_NEAR(Engine::Asin(y / 5), std::asin(y / 5), 2e-15) << y / 5;
        EXPECT_NEAR(Engine::CubeRoot(x), std::cbrt(x), 2e-15) << x;
        // Compared as a ratio, since the results run from about 2^-29 to 2^29.
        EXPECT_NEAR(Engine::Exp2(x) / std::exp2(x), 1, 1e-15) << x;
    }
    // On the axes the results must be equal; the sign of a zero decides between pi and -pi.
    for (const auto& [y, x] : {std::pair{0.0, 0.0}, {0.0, -1.0}, {-0.0, -1.0}, {2.0, 0.0}, {-3.0, 0.0}})
        EXPECT_EQ(Engine::Atan2(y, x), std::atan2(y, x)) << y << ' ' << x;
    EXPECT_NEAR(Engine::Sin(1e9), std::sin(1e9), 1e-6);
    EXPECT_TRUE(std::isnan(Engine::Atan2(std::nan(""), 1)));
    EXPECT_TRUE(std::isnan(Engine::Sin(std::nan(""))));
}
