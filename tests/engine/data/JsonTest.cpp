/*
 * Checks how described classes become JSON and come back. A sample Bike is written in the File
 * dialect for people and the Typed one, which names derived classes so that reading can create
 * them again; Wire is checked for numbers and embedded text. The reading tests separate
 * ParseError, for text that is not JSON, from ShapeError, for JSON that does not fit the wanted
 * type. Further tests cover exact numbers, escapes, messages and damaged input.
 */
#include "engine/core/DateTime.h"
#include "engine/data/Decimal.h"
#include "engine/data/Json.h"
#include "engine/data/JsonText.h"
#include "engine/data/OrderedMap.h"
#include "engine/math/Colour.h"

#include <array>
#include <limits>

#include <gtest/gtest.h>

using namespace Engine;
using Json::Dialect;

namespace Garage {

enum class Gear { Neutral, First, Second };
BOOST_DESCRIBE_ENUM(Gear, Neutral, First, Second)

struct Part {
    virtual ~Part() = default;
    std::string id;
    int64_t price = 0;
    // A method can be described like a field: its result is written, and reading passes over it.
    float weight() const { return 2.5f; }
    ENGINE_DESCRIBE(Part, (), id, price, weight)
};

struct Engine : Part {
    float power = 1;
    // Left out of the description, so it never appears in the text and can only become true
    // through OnRead.
    bool wasRead = false;
    void OnRead() { wasRead = true; }
    ENGINE_DESCRIBE(Engine, (Part), power)
};

// Described but missing from ENGINE_TYPE below, so its name can be neither written nor read as a
// $type.
struct Secret : Part {
    ENGINE_DESCRIBE(Secret, (Part))
};

// Registered but no Part, so it must be refused where a Part is wanted.
struct Stranger {
    ENGINE_DESCRIBE(Stranger, ())
};

// Without a virtual destructor, a pointer to the base cannot delete the derived class.
struct Sticker {
    int size = 1;
    ENGINE_DESCRIBE(Sticker, (), size)
};
struct Badge : Sticker {
    std::string text;
    ENGINE_DESCRIBE(Badge, (Sticker), text)
};

// Registers the classes that a $type may name. Part needs no entry for its use in Bike, since an
// object of the declared class is written without a $type.
ENGINE_TYPE(Engine, Stranger, Badge)

struct Bike {
    std::string name;
    Gear gear = Gear::Neutral;
    std::optional<std::string> owner;
    // Keeps the order of insertion: MakeBike puts Second before First, and the texts expect them
    // that way.
    OrderedMap<Gear, float> ratios;
    std::vector<std::unique_ptr<Part>> parts;
    std::array<int, 2> wheels{};
    DateTime bought;
    // std::vector<bool> hands out proxies instead of references to its elements, so it cannot be
    // read quite like other lists.
    std::vector<bool> lights;
    ENGINE_DESCRIBE(Bike, (), name, gear, owner, ratios, parts, wheels, bought, lights)
};

}  // namespace Garage

using namespace Garage;

namespace {

Bike MakeBike() {
    Bike bike{"Röd \"1\"\n", Gear::First, {},    {{Gear::Second, 0.1f}, {Gear::First, 2}}, {},
              {17, 18},      {},          {true}};
    auto engine = std::make_unique<Garage::Engine>();
    engine->id = "e";
    // 2^53 + 1 is the first whole number that a double cannot hold; a detour through double would
    // show as ...992.
    engine->price = (int64_t{1} << 53) + 1;
    bike.parts.push_back(std::move(engine));
    bike.parts.push_back(std::make_unique<Part>());
    bike.bought = DateTime::FromDate(2024, 2, 29);
    return bike;
}

// Compares texts rather than values, so T needs no operator==, and -0 is told from 0, which ==
// would not do.
template <class T>
void ExpectRoundTrip(const T& value, const std::string& text) {
    EXPECT_EQ(Json::Write(value, Dialect::Typed), text);
    EXPECT_EQ(Json::Write(Json::Read<T>(text), Dialect::Typed), text);
}

}  // namespace

TEST(Json, WritesFilesForPeople) {
    // File starts with a byte order mark and indents with tabs. It names no classes and writes the
    // engine as a plain Part, without its power.
    EXPECT_EQ(Json::Write(MakeBike(), Dialect::File),
              "\xEF\xBB\xBF"
              R"({
	"name": "Röd \"1\"\n",
	"gear": "First",
	"owner": null,
	"ratios": {
		"Second": 0.1,
		"First": 2
	},
	"parts": [
		{
			"id": "e",
			"price": 9007199254740993,
			"weight": 2.5
		},
		{
			"id": "",
			"price": 0,
			"weight": 2.5
		}
	],
	"wheels": [
		17,
		18
	],
	"bought": "2024-02-29T00:00:00Z",
	"lights": [
		true
	]
})");
    EXPECT_EQ(Json::Write(std::vector<int>(), Dialect::File), "\xEF\xBB\xBF[]");
}

TEST(Json, QuotesOnTheWireWhatADoubleCannotHold) {
    // What counts is whether a double holds the number exactly, not its size: 2^60 and INT64_MIN
    // are powers of two and stay bare, while 2^53 + 1 and INT64_MAX get quotes.
    const std::vector<int64_t> numbers{1'700'000'000'000, 1LL << 60, (1LL << 53) + 1, INT64_MIN, INT64_MAX};
    const std::string text = Json::Write(numbers, Dialect::Wire);
    EXPECT_EQ(text, R"([1700000000000,1152921504606846976,"9007199254740993",-9223372036854775808,)"
                    R"("9223372036854775807"])");
    EXPECT_EQ(Json::Read<std::vector<int64_t>>(text), numbers);
}

TEST(Json, KeepsTheClassOfObjects) {
    const std::string text = Json::Write(MakeBike(), Dialect::Typed);
    EXPECT_NE(
        text.find(R"("parts":[{"$type":"Garage::Engine","id":"e","price":9007199254740993,"weight":2.5,)"
                  R"("power":1},{"id":"","price":0,"weight":2.5}])"),
        text.npos);

    const Bike bike = Json::Read<Bike>(text);
    // The list holds pointers to Part, so this cast succeeds only if the $type decided which class
    // was created.
    const auto* engine = dynamic_cast<const Garage::Engine*>(bike.parts[0].get());
    ASSERT_TRUE(engine);
    EXPECT_TRUE(engine->wasRead);
    EXPECT_EQ(Json::Write(bike, Dialect::Typed), text);

    const std::unique_ptr<Part> secret = std::make_unique<Secret>();
    // Writing an unregistered derived class fails instead of silently losing its class.
    EXPECT_THROW(Json::Write(secret, Dialect::Typed), std::logic_error);
}

TEST(Json, CreatesOnlyRegisteredClassesOfTheRightKind) {
    for (const char* name : {"Garage::Secret", "Garage::Stranger", "std::string", "Nothing"})
        EXPECT_THROW(Json::Read<std::unique_ptr<Part>>("{\"$type\":\"" + std::string(name) + "\"}"),
                     Json::ShapeError)
            << name;
    EXPECT_EQ(Json::Read<std::unique_ptr<Sticker>>(R"({"$type":"Garage::Badge","size":2})")->size, 2);
}

TEST(Json, KeepsNumbersExactly) {
    // Each float gets the shortest digits that lead back to it: 0.1f is written as 0.1, not as the
    // longer value it has as a double.
    ExpectRoundTrip(std::vector<float>{0.1f, -0.0f, 16777216, 1e-45f, 3.4028235e38f},
                    "[0.1,-0,16777216,1e-45,3.4028235e+38]");
    // JSON has no number for infinity, so it is written as a text.
    ExpectRoundTrip(std::vector<double>{0.1, 1.0 / 3, 5e-324, -std::numeric_limits<double>::infinity()},
                    R"([0.1,0.3333333333333333,5e-324,"-inf"])");
    ExpectRoundTrip(std::numeric_limits<uint64_t>::max(), "18446744073709551615");
    ExpectRoundTrip(*Decimal::Parse("12.50"), "12.50");
    ExpectRoundTrip(Colour{1, 0, 0, 1}, "\"#FF0000\"");
    ExpectRoundTrip(Vector3(1, 2.5f, -3), "\"1 2.5 -3\"");
}

TEST(Json, ReadsIntoWhatIsThere) {
    Bike bike = MakeBike();
    // Only the named fields change: parts keeps both its entries. An enum may be given as a
    // number, null empties a text, and the unknown weight is skipped with everything nested in it.
    // The short wheels list sets the second wheel to 0 instead of leaving 18.
    Json::Read(R"( { "gear" : 2, "name": null, "weight": {"a": [1, {}]}, "owner": "Eva", "wheels": [3] } )",
               bike);
    EXPECT_EQ(bike.gear, Gear::Second);
    EXPECT_EQ(bike.name, "");
    EXPECT_EQ(bike.owner, "Eva");
    EXPECT_EQ(bike.wheels, (std::array{3, 0}));
    EXPECT_EQ(bike.parts.size(), 2u);
}

TEST(Json, ReadsEscapedTexts) {
    // The length of 9 is given because the text ends in a zero byte: 2 for å, 1 for the slash, 4
    // for the emoji, then the tab and the zero.
    EXPECT_EQ(Json::Read<std::string>(R"("\u00e5\/\ud83d\ude00\t\u0000")"), std::string("å/😀\t\0", 9));
    EXPECT_EQ(Json::Read<std::string>(R"("\ud83dx\ude00\ud83d\u0041")"), "\uFFFDx\uFFFD\uFFFDA");
    // Writing replaces broken UTF-8, whereas reading refuses it as malformed, as the next test
    // shows.
    EXPECT_EQ(Json::Write(std::string("\x01\xC3"), Dialect::Wire), "\"\\u0001\uFFFD\"");
}

TEST(Json, TellsWhatIsNoJsonFromWhatIsOtherJson) {
    // 101 nested lists are one of the malformed texts even when properly closed, so depth is
    // limited.
    const std::string deep(101, '[');
    const std::string malformed[] = {"",
                                     " ",
                                     "{",
                                     "[1,]",
                                     "{\"a\":1,}",
                                     "{a:1}",
                                     "{\"a\" 1}",
                                     "01",
                                     "1.",
                                     "+1",
                                     ".5",
                                     "1e",
                                     "nul",
                                     "nan",
                                     "\"a",
                                     "\"\n\"",
                                     "\"\\x\"",
                                     "\"\\u12\"",
                                     "\"\\u12g4\"",
                                     "[1 2]",
                                     "{} x",
                                     "1,",
                                     "[}",
                                     "\"\xFF\"",
                                     "\"\xC0\x80\"",
                                     "\"\xED\xA0\x80\"",
                                     "\"\xF4\x90\x80\x80\"",
                                     "\"\xE2\x82",
                                     std::string("1\0", 2),
                                     deep + std::string(101, ']')};
    // A text such as [1 2] is no Bike either, yet it must give a ParseError: broken syntax
    // outranks the wrong shape.
    for (const std::string& text : malformed) EXPECT_THROW(Json::Read<Bike>(text), Json::ParseError) << text;

    // 100,001 elements in correct JSON, which are refused as the wrong shape.
    std::string endless = R"({"lights":[true)";
    for (int i = 0; i < 100'000; ++i) endless += ",true";
    const std::string others[] = {"null",
                                  endless + "]}",
                                  "[]",
                                  "3",
                                  "\"\"",
                                  R"({"gear":"Third"})",
                                  R"({"gear":true})",
                                  R"({"name":1})",
                                  R"({"wheels":[1,2,3]})",
                                  R"({"wheels":[1.5]})",
                                  R"({"wheels":[99999999999]})",
                                  R"({"wheels":[null]})",
                                  R"({"lights":["true"]})",
                                  R"({"ratios":{"Third":1}})",
                                  R"({"ratios":{"First":1e999}})",
                                  R"({"bought":"yesterday"})"};
    for (const std::string& text : others) EXPECT_THROW(Json::Read<Bike>(text), Json::ShapeError) << text;
}

TEST(Json, SaysWhereAFaultIsWithoutQuotingIt) {
    const auto messageOf = [](const std::string& text) -> std::string {
        try {
            Json::Read<Bike>(text);
            return "";
        } catch (const std::exception& error) {
            return error.what();
        }
    };
    // Columns count characters, not bytes: å and ä take two bytes each, which would otherwise make
    // this column 10.
    EXPECT_EQ(messageOf("{\n \"åä\": hemligt}"), "Invalid JSON at line 2, column 8: a value is misspelt");
    // The message names the class and field that wanted the value but leaves out the text found
    // there.
    EXPECT_EQ(messageOf("{\"parts\": [{\"price\": \"hemligt\"}]}"),
              "The JSON at line 1, column 22 should be a whole number that is not too large for "
              "Garage::Part::price");
}

// Whatever is cut off or changed, reading ends with a value or one of the two errors.
TEST(Json, SurvivesDamagedTexts) {
    const std::string text = Json::Write(MakeBike(), Dialect::File);
    for (size_t i = 0; i < text.size(); ++i) {
        // The outermost brace closes last, so no shortened text is complete, including those cut
        // within the byte order mark.
        EXPECT_THROW(Json::Read<Bike>(text.substr(0, i)), Json::ParseError) << i;
        for (const char damage : {'"', '{', ']', '\\', '9', '\0', '\xE5'}) {
            std::string damaged = text;
            damaged[i] = damage;
            // A changed byte may still leave valid JSON, such as a 9 within a number, so no error
            // is demanded. An exception of another type would escape and fail the test.
            try {
                Json::Read<Bike>(damaged);
            } catch (const Json::ParseError&) {
            } catch (const Json::ShapeError&) {
            }
        }
    }
}

TEST(Json, ReadsNumbersAsOtherProgramsWriteThem) {
    // A fraction or exponent is fine as long as the value is whole: -2.50e1 is -25.
    EXPECT_EQ(Json::Read<std::vector<int>>("[5.0, 1e3, -2.50e1]"), (std::vector{5, 1000, -25}));
    // This is exactly INT64_MAX. Read through a double it would round up to 2^63 and no longer
    // fit.
    EXPECT_EQ(Json::Read<std::vector<int64_t>>("[9.223372036854775807e18]"),
              (std::vector{std::numeric_limits<int64_t>::max()}));
    // A number too small for a float becomes 0, while one too large, such as 1e999 above, is
    // refused.
    EXPECT_EQ(Json::Read<std::vector<float>>("[1e-50]"), std::vector{0.f});
    for (const char* text : {"[5.5]", "[1e10]", "[\"nan\"]", "[\"inf\"]"})
        EXPECT_THROW(Json::Read<std::vector<int>>(text), Json::ShapeError) << text;
}

struct Parcel {
    // Holds a piece of JSON as text, without a described type for what is in it.
    JsonText data;
    int after = 0;
    ENGINE_DESCRIBE(Parcel, (), data, after)
};

TEST(Json, KeepsEmbeddedJsonAsItStands) {
    // The brace inside the quotes must not end the object. Spaces within the embedded value are
    // kept, and the one after it is dropped.
    const auto parcel = Json::Read<Parcel>(R"({"data": {"a": [1, "}"]} , "after": 2})");
    EXPECT_EQ(parcel.data.text, R"({"a": [1, "}"]})");
    EXPECT_EQ(parcel.after, 2);
    EXPECT_EQ(Json::Write(parcel, Dialect::Wire), R"({"data":{"a": [1, "}"]},"after":2})");
    // An embedded null is written as null again, and the missing after keeps its default of 0.
    EXPECT_EQ(Json::Write(Json::Read<Parcel>(R"({"data":null})"), Dialect::Wire),
              R"({"data":null,"after":0})");
}
