/*
 * Lays out small trees of rectangles and compares the places they get with ones worked out by
 * hand. Each test sizes the root, gives it a line or a grid, adds children and calls LayOut, which
 * has to settle everything in that one call, with no frame run in between.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class LayoutTest : public testing::Test {
protected:
    Rectangle& AddChild(const Vector2& size) {
        Rectangle& child = SceneObject::Create("child", &root.object()).Add<Rectangle>();
        child.SetSize(size);
        return child;
    }

    // The child's rectangle measured from the root's lower left corner.
    Rect PlaceOf(Rectangle& child) {
        // Takes the difference of the lower left corners, so that it does not matter where the
        // root itself lies.
        const Vector3 corner = child.worldCorners()[0] - root.worldCorners()[0];
        return {corner.x, corner.y, child.size().x, child.size().y};
    }

    Application application;
    Rectangle& root = SceneObject::Create("root").Add<Rectangle>();
};

}  // namespace

// Across the line, 100 less 20 of padding at either side leaves 60 for both children. Along it the
// second begins at 20 + 100 + 10 = 130. The inactive child gets neither room nor spacing.
TEST_F(LayoutTest, ALineGivesRoomToTheFlexibleAndTakesItFromAll) {
    root.SetSize({500, 100});
    LineLayout& line = root.object().Add<LineLayout>();
    line.spacing = {10, 10};
    line.paddingMin = line.paddingMax = {20, 20};
    Rectangle& first = AddChild({100, 30});
    Rectangle& second = AddChild({100, 50});
    SceneObject::Create("inactive", &root.object()).SetActive(false);
    LayOut(root);
    EXPECT_EQ(PlaceOf(first), Rect(20, 20, 100, 60));
    EXPECT_EQ(PlaceOf(second), Rect(130, 20, 100, 60));

    second.object().Add<LayoutElement>().flexible = {1, 0};
    LayOut(root);
    // Of 500, the padding takes 40, the spacing 10 and the first child 100, and the only flexible
    // one gets the other 350.
    EXPECT_EQ(PlaceOf(second), Rect(130, 20, 350, 60));

    root.SetWidth(150);  // 100 remain for 200
    // The layout has made this child 350 wide by now, so the width it would like has to be stated
    // apart from its size. Both want 100 and get half of it, which puts the second at 20 + 50 + 10
    // = 80.
    second.object().Find<LayoutElement>()->preferred = {100, -1};
    first.object().Add<LayoutElement>().preferred = {100, -1};
    LayOut(root);
    EXPECT_EQ(PlaceOf(first), Rect(20, 20, 50, 60));
    EXPECT_EQ(PlaceOf(second), Rect(80, 20, 50, 60));
}

TEST_F(LayoutTest, AColumnStartsAtTheTopAndCanFitItsChildren) {
    root.SetSize({200, 500});
    LineLayout& column = root.object().Add<LineLayout>();
    column.isVertical = true;
    column.fillsAcross = false;
    column.alignment = {0.5f, 1};
    Rectangle& first = AddChild({100, 30});
    Rectangle& second = AddChild({50, 50});
    LayOut(root);
    // Centred across at (200 - 100) / 2 = 50 and right below the top at 500 - 30 = 470.
    EXPECT_EQ(PlaceOf(first), Rect(50, 470, 100, 30));
    EXPECT_EQ(PlaceOf(second), Rect(75, 420, 50, 50));
    column.fitsHeight = true;
    LayOut(root);
    // The height becomes the sum of the children, 30 + 50, so the second ends up at the bottom.
    EXPECT_EQ(root.size(), Vector2(200, 80));
    EXPECT_EQ(PlaceOf(second), Rect(75, 0, 50, 50));
}

TEST_F(LayoutTest, HeightsFollowWidthsAtOnce) {
    root.SetSize({200, 500});
    root.object().Add<LineLayout>().isVertical = true;
    Rectangle& grid = AddChild({400, 50});  // where all would stand in one row
    grid.object().Add<GridLayout>();
    for (int i = 0; i < 4; ++i) SceneObject::Create("cell", &grid.object()).Add<Rectangle>();
    Rectangle& below = AddChild({200, 30});
    LayOut(root);
    // The column narrows the grid from 400 to 200, so its four cells of 100 need two rows and a
    // height of 200. The child below stands at 300 - 30 = 270 only if that new height is used at
    // once.
    EXPECT_EQ(PlaceOf(grid), Rect(0, 300, 200, 200));
    EXPECT_EQ(PlaceOf(below), Rect(0, 270, 200, 30));
}

TEST_F(LayoutTest, AGridFillsRowsFromTheUpperLeft) {
    root.SetSize({230, 500});
    GridLayout& grid = root.object().Add<GridLayout>();
    grid.spacing = {10, 20};
    grid.fitsHeight = true;
    for (int i = 0; i < 3; ++i) AddChild({1, 1});
    LayOut(root);
    // Two cells and a gap make 210 and fit into 230, while a third would need 320. Two rows of 100
    // with 20 between them are 220 high, and the size {1, 1} of the children plays no part.
    EXPECT_EQ(root.size(), Vector2(230, 220));
    EXPECT_EQ(PlaceOf(*root.object().children()[1]->Find<Rectangle>()), Rect(110, 120, 100, 100));
    EXPECT_EQ(PlaceOf(*root.object().children()[2]->Find<Rectangle>()), Rect(0, 0, 100, 100));
}
