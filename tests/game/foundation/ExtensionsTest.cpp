/*
 * Checks small helpers for lists, meshes, streams, stored bodies, random values, dictionaries,
 * numbers and child objects. The tests stand apart from each other, but some use state that
 * belongs to the running application, such as its random numbers, or to the whole process, such as
 * the culture, which has to be put back.
 */
#include "engine/bodies/RigidBody.h"
#include "engine/core/Application.h"
#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"
#include "engine/data/Culture.h"
#include "engine/data/Describe.h"
#include "engine/data/FormatError.h"
#include "game/foundation/BinaryReaderExt.h"
#include "game/foundation/DictionaryExt.h"
#include "game/foundation/ListExt.h"
#include "game/foundation/MeshExt.h"
#include "game/foundation/NumberUtil.h"
#include "game/foundation/PrimitiveExt.h"
#include "game/foundation/StreamExt.h"
#include "game/foundation/TransformExt.h"

#include <map>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The values have gaps, so a random one must come from the described names and not from a range of
// numbers.
enum class Surface { Dirt = 3, Mud = 7 };
BOOST_DESCRIBE_ENUM(Surface, Dirt, Mud)

}  // namespace

TEST(ListExt, ShufflesFairlyAndDrawsOnceForEachSwap) {
    Application application;
    std::map<std::vector<int>, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::vector<int> list{1, 2, 3};
        ListExt::Randomize(list);
        ++orders[list];
    }
    EXPECT_EQ(orders.size(), 6u);
    // Six orders share 6000 shuffles, about 1000 each. Chance strays by about 29, so 150 leaves
    // ample room.
    for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 150);

    // A copy of the generator foretells what comes next. One item draws nothing and three draw
    // twice, from 3 and then from 2; an extra draw would shift the following random values.
    Random expected = application.random;
    std::vector<int> single{1}, triple{1, 2, 3};
    ListExt::Randomize(single);
    ListExt::Randomize(triple);
    expected.Int(0, 3);
    expected.Int(0, 2);
    EXPECT_EQ(application.random.Int(0, 1000000), expected.Int(0, 1000000));
    EXPECT_THROW(ListExt::RandomEntry(std::vector<int>()), std::out_of_range);
}

TEST(ListExt, FindsTheMiddleItem) {
    std::vector<int> list{5, 1, 3, 2}, empty;
    // Of four items the upper middle one is taken: 1, 2, 3, 5 gives 3. The list itself is sorted
    // by this, as the text further down shows.
    EXPECT_EQ(ListExt::Median(list, true), 3);
    EXPECT_EQ(ListExt::Median(empty, true), 0);
    const auto distance = [](int item) { return std::abs(item - 4); };
    // 3 and 5 are equally far from 4 and keep their order from the list, which puts 5 at the
    // middle.
    EXPECT_EQ(ListExt::Median(std::vector{9, 3, 4, 5}, distance), 5);  // 4, 3, 5, 9
    EXPECT_EQ(ListExt::ToString(list) + ListExt::ToString(empty), "[1, 2, 3, 5][]");
}

TEST(MeshExt, DividesTrianglesAlongSharedEdges) {
    MeshData square;
    square.positions = {{0, 0, 0}, {0, 4, 0}, {4, 0, 0}, {4, 4, 0}};
    square.uvs = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
    square.parts = {{0, 1, 2, 2, 1, 3}};
    // Two rounds cut each triangle into 4 and then 16. The new corners on an edge are shared by
    // its neighbours, otherwise there would be more than 25.
    MeshExt::Tessellate(square, 2);
    EXPECT_EQ(square.positions.size(), 25u);  // a grid of 5 x 5 corners
    EXPECT_EQ(square.parts.front().size(), 3u * 2 * 16);
    for (size_t i = 0; i < square.positions.size(); ++i) {
        EXPECT_EQ(Vector2(square.positions[i]), square.uvs[i] * 4.0f);
        // No normals were given; they follow from the order of the corners, which here faces -z.
        EXPECT_EQ(square.normals[i], Vector3(0, 0, -1));
    }
}

TEST(StreamExt, CopiesWhatIsLeftOfAStream) {
    MemoryStream source(std::string(20000, 'a') + "z"), copy;
    // Copying begins where the source stands, not at its start, and goes on behind what the target
    // already holds.
    source.Seek(1);
    copy.Write("..");
    StreamExt::CopyTo(source, copy);
    EXPECT_EQ(copy.content, ".." + source.content.substr(1));
}

TEST(BinaryReaderExt, ABodyGoesOnWhereItWasStored) {
    Application application;
    RigidBody &body = SceneObject::Create("").Add<RigidBody>(),
              &other = SceneObject::Create("").Add<RigidBody>();
    body.object().transform.SetPosition({1, 2, 3});
    body.object().transform.SetRotation(FromEulerAngles({10, 20, 300}));
    body.velocity = {4, 5, 6};
    body.angularVelocity = {7, 8, 9};
    MemoryStream stream;
    BinaryWriter writer(stream);
    BinaryReaderExt::Write(writer, body);
    // Four times three floats of 4 bytes. The rotation is stored as three numbers rather than the
    // four of a quaternion, hence the small tolerance for its angle.
    EXPECT_EQ(stream.length(), 48);
    // Writing left the stream at its end, and reading goes on from the same place.
    stream.Seek(0);
    BinaryReader reader(stream);
    BinaryReaderExt::ReadRigidbody(reader, other);
    EXPECT_EQ(other.object().transform.position(), Vector3(1, 2, 3));
    EXPECT_LT(AngleBetween(other.object().transform.rotation(), body.object().transform.rotation()), 0.1f);
    EXPECT_EQ(other.velocity, body.velocity);
    EXPECT_EQ(other.angularVelocity, body.angularVelocity);
}

TEST(RandomExt, DrawsEveryValueOfAnEnum) {
    Application application;
    int mudCount = 0;
    for (int i = 0; i < 100; ++i) mudCount += RandomExt::Enum<Surface>() == Surface::Mud;
    EXPECT_NEAR(mudCount, 50, 25);
}

TEST(RandomExt, MakesDifferentNamesForFiles) {
    Application application;
    const std::string first = RandomExt::UUID(), second = RandomExt::UUID();
    EXPECT_NE(first, second);
    EXPECT_EQ(first.find_first_not_of("abcdef0123456789-"), std::string::npos);
    EXPECT_EQ(first.substr(0, 20), second.substr(0, 20));  // the same device
}

TEST(DictionaryExt, ReadsNumbersTheSameInEveryCulture) {
    // Swedish writes a comma in decimals, but stored values keep the point whatever the player's
    // language is.
    Culture::SetCurrent(Culture::swedish);
    const std::map<std::string, std::string> values{
        {"a", " 12 "}, {"b", "-0.5"}, {"c", "1,5"}, {"d", "99999999999"}, {"f", "True"}};
    EXPECT_EQ(DictionaryExt::GetValue<int>(values, "a"), 12);
    EXPECT_EQ(DictionaryExt::GetValue<float>(values, "b"), -0.5f);
    // Too large for an int, where the same text is an error, but not for 64 bits.
    EXPECT_EQ(DictionaryExt::GetValue<int64_t>(values, "d"), 99999999999);
    EXPECT_EQ(DictionaryExt::GetValue<std::string>(values, "c"), "1,5");
    EXPECT_TRUE(DictionaryExt::GetValue<bool>(values, "f"));
    // A missing key gives the default if there is one and throws out_of_range if not; a value that
    // cannot be read is a FormatError.
    EXPECT_EQ(DictionaryExt::GetValue(values, "e", 7), 7);
    EXPECT_THROW(DictionaryExt::GetValue<int>(values, "e"), std::out_of_range);
    for (const char* key : {"b", "c", "d"})
        EXPECT_THROW(DictionaryExt::GetValue<int>(values, key), FormatError);

    EXPECT_EQ(PrimitiveExt::CountDecimals(1.25f), 2);
    EXPECT_EQ(PrimitiveExt::CountDecimals(3), 0);
    EXPECT_EQ(Utils::NumberUtil::FormatNumber(-1234567), "-1\u00A0234\u00A0567");
    EXPECT_EQ(Utils::NumberUtil::FormatPercent(50), "50\u00A0%");
    // The culture outlives the test and would change the numbers of those that run after it.
    Culture::SetCurrent(Culture::english);
}

TEST(PrimitiveExt, RoundsToTheNearestIntegerOrFails) {
    // Halves go to the even neighbour: 2.5 to 2, and -3.5 to -4.
    EXPECT_EQ(PrimitiveExt::ToInt(2.5), 2);
    EXPECT_EQ(PrimitiveExt::ToInt(-3.5), -4);
    // The largest int is 2147483647.
    EXPECT_THROW(PrimitiveExt::ToInt(3e9), std::overflow_error);
}

TEST(TransformExt, RemovesChildrenNowOrLater) {
    Application application;
    SceneObject& parent = SceneObject::Create("parent");
    for (const bool immediate : {true, false}) {
        Ref<SceneObject> child = SceneObject::Create("child", &parent);
        SceneObject::Create("child", &parent);
        TransformExt::DestroyChildren(parent, immediate);
        // The Ref becomes null when its object is gone. Without immediate the child lives on until
        // the frame has run.
        EXPECT_EQ(child == nullptr, immediate);
        application.RunFrame();
        EXPECT_TRUE(parent.children().empty());
    }
}
