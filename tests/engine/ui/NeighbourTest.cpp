/*
 * Runs a table of screen layouts through FindNeighbour and checks which rectangle a step in one
 * direction leads to. A case holds the start, the direction and the candidates, and expects an
 * index into these or nothing.
 */
#include "engine/ui/Neighbour.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Neighbour, IsWhereTheEyeExpectsIt) {
    // Takes left, bottom, right and top, with y growing upwards. In the first case the start spans
    // 508 to 584, which the far place from 448 to 584 overlaps, while the near one begins above it
    // at 624.
    const auto edges = Rect::FromEdges;
    const Vector2 left(-1, 0), right(1, 0), up(0, 1), down(0, -1);
    const struct {
        const char* what;
        Rect from;
        Vector2 direction;
        std::vector<Rect> places;
        std::optional<size_t> next;
    } cases[] = {
        {"far away in the same row, not near in the row above",
         edges(824, 508, 1040, 584),
         left,
         {edges(688, 624, 764, 696), edges(48, 448, 216, 584)},
         1},
        {"the nearer one of a row",
         edges(48, 36, 488, 168),
         right,
         {edges(884, 36, 1232, 168), edges(512, 36, 860, 168)},
         1},
        {"a wide button below several cards",
         edges(516, 172, 764, 244),
         down,
         {edges(804, 28, 1232, 116)},
         0},
        {"the next card, not one of its row that is scrolled away",
         edges(272, 28, 612, 536),
         right,
         {edges(1800, 28, 2140, 536), edges(628, 290, 844, 536)},
         1},
        {"nothing at the end of a row", edges(88, 500, 208, 580), left, {edges(40, 624, 124, 696)}, {}},
        {"nothing behind", edges(88, 500, 208, 580), up, {edges(88, 300, 208, 380)}, {}},
    };
    for (const auto& [what, from, direction, places, next] : cases)
        EXPECT_EQ(FindNeighbour(from, direction, places), next) << what;
}
