/*
 * Checks colours as text, gradients, curves and rectangles by small values that can be worked out
 * by hand.
 */
#include "engine/math/Colour.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Rect.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Colour, ReadsAndWritesItsText) {
    // One digit stands for two equal ones, so f is ff, and a missing opacity is full.
    EXPECT_EQ(Colour::Parse("#f00", Colour::white), (Colour{1, 0, 0, 1}));
    for (const char* text : {"#D83C27", "#1DF26180"})
        EXPECT_EQ(Colour::Parse(text, Colour::white).ToText(), text);
    // The signed ones have the right length, and a plain number parser would take them.
    for (const char* text : {"", "#", "red", "D83C27", "#12345", "#12345G", "#-12345", "#+1234567"})
        EXPECT_EQ(Colour::Parse(text, Colour::transparent), Colour::transparent) << text;
}

TEST(Gradient, BlendsColourAndOpacityByKeysOfTheirOwn) {
    const Gradient gradient{{{0.25f, {1, 0, 0}}, {0.75f, {0, 1, 0}}}, {{0, 0}, {1, 1}}};
    EXPECT_EQ(gradient.Evaluate(0), (Colour{1, 0, 0, 0}));
    EXPECT_EQ(gradient.Evaluate(0.5f), (Colour{0.5f, 0.5f, 0, 0.5f}));
    EXPECT_EQ(gradient.Evaluate(2), (Colour{0, 1, 0, 1}));
    EXPECT_EQ(Gradient().Evaluate(0.5f), Colour::white);
}

TEST(Curve, FollowsTheTangentsOfItsKeys) {
    // The slope 3 is (8 - 2) / (3 - 1), so the curve is straight: 2 + 0.5 * 3 = 3.5.
    const Curve line{{{1, 2, 0, 3}, {3, 8, 3, 0}}};
    EXPECT_EQ(line.Evaluate(0), 2);
    EXPECT_FLOAT_EQ(line.Evaluate(1.5f), 3.5f);
    EXPECT_EQ(line.Evaluate(4), 8);
    // Without tangents it is flat at both ends: 3 * 0.0625 - 2 * 0.015625 = 0.15625.
    const Curve ease{{{0, 0}, {1, 1}}};
    EXPECT_FLOAT_EQ(ease.Evaluate(0.25f), 0.15625f);
}

TEST(Rect, KeepsTheOppositeEdge) {
    Rect rect{1, 2, 10, 20};
    // The right edge stays at 11, so the width becomes 8.
    rect.SetLeft(3);
    rect.SetTop(12);
    EXPECT_EQ(rect, (Rect{3, 2, 8, 10}));
    rect.SetCentre({0, 0});
    EXPECT_EQ(rect, Rect::FromEdges(-4, -5, 4, 5));
}
