/*
 * Packs and unpacks a recorded run, then 200 shortened and altered pieces of it, and expects the
 * same bytes back.
 */
#include "engine/core/Random.h"
#include "game/foundation/Packing.h"
#include "server/GameData.h"
#include "server/Riders.h"

#include <gtest/gtest.h>

using namespace BackEnd;
using namespace Utils;

TEST(Packing, GivesEveryRunBackAndMakesItSmaller) {
    const std::string run = Riders::FindRun("ghost-0-" + GameData::Levels().front()).value();
    EXPECT_LT(Packing::Pack(run).size(), run.size() * 65 / 100);

    Engine::Random random(11);
    for (int i = 0; i < 200; ++i) {
        // The length may be 0, so the empty string can be among the pieces.
        std::string bytes = run.substr(0, random.Int(0, 5000));
        for (int changes = random.Int(0, 4); changes > 0 && !bytes.empty(); --changes)
            bytes[random.Int(0, static_cast<int>(bytes.size()))] = static_cast<char>(random.Int(0, 256));
        ASSERT_EQ(Packing::Unpack(Packing::Pack(bytes)), bytes) << i;
    }
    // Bytes that were never packed come out of Unpack as they went in.
    EXPECT_EQ(Packing::Unpack(run), run);
}
