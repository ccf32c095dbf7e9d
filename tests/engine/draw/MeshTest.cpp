/*
 * Cuts a long mesh into slices along x and checks that each square lands in just one of them, with
 * its material and texture coordinates. Mesh serves only to work out the bounds.
 */
#include "engine/draw/Mesh.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(MeshTest, SlicesLieBesideEachOtherAndLoseNothing) {
    // A strip of 30 squares whose second half has another material.
    MeshData strip;
    strip.parts.resize(2);
    for (uint32_t i = 0; i <= 30; ++i)
        for (const float z : {0.0f, 1.0f}) {
            strip.positions.emplace_back(i, 0, z);
            strip.uvs.emplace_back(i, z);
        }
    // Square i / 2 uses the corners from i on; i / 30 puts the first 15 squares into part 0.
    for (uint32_t i = 0; i < 60; i += 2)
        for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) strip.parts[i / 30].push_back(i + corner);

    // 30 m in slices of at most 11 m makes three of 10 m.
    const std::vector<MeshData> slices = MeshData::Slice(strip, 11);
    ASSERT_EQ(slices.size(), 3u);
    for (size_t i = 0; i < slices.size(); ++i) {
        const MeshData& slice = slices[i];
        EXPECT_EQ(Mesh(slice).bounds().min.x, 10 * static_cast<float>(i));
        EXPECT_EQ(Mesh(slice).bounds().max.x, 10 * static_cast<float>(i + 1));
        EXPECT_EQ(slice.parts[0].size() + slice.parts[1].size(), 60u);
        for (size_t k = 0; k < slice.positions.size(); ++k) EXPECT_EQ(slice.uvs[k].x, slice.positions[k].x);
    }
    // The middle slice holds squares 10 to 19, five of each material with 6 indices each.
    EXPECT_EQ(slices[1].parts[0].size(), 30u);
    EXPECT_EQ(MeshData::Slice(strip, 100).size(), 1u);
}
