/*
 * Checks the catalogues of bike parts, colours and rider gear, first with the game's own tables
 * and then with small ones made up for a single rule. LoadTables runs a Load function and gives
 * back the text of the error, which is empty on success. SmallTables has to be filled before that,
 * since the managers answer from what Load has read. The last tests go on from the catalogue to
 * what is seen of a part: its owner's colours and decals, and its textures.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Enum.h"
#include "engine/draw/Image.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/records/Equipment.h"
#include "tests/game/economy/SmallTables.h"

#include <gtest/gtest.h>

using Engine::Colour;

TEST(Catalogues, OfTheGameAreWhole) {
    const Engine::Application application;
    ASSERT_EQ(LoadTables(ItemColorManager::Load), "");
    ASSERT_EQ(LoadTables(BikePartManager::Load), "");
    ASSERT_EQ(LoadTables(RiderGearManager::Load), "");
    // The count is the same for every type, so a line lost from one table shows up under the name
    // of its type.
    for (const BikePartType type : Engine::ValuesOf<BikePartType>())
        EXPECT_EQ(BikePartManager::GetAllBikePartsOfType(type).size(), 21u) << Engine::NameOf(type);

    const BikePart& bar = *BikePartManager::GetBikePart("bar_t3_epic");
    EXPECT_EQ(bar.tier, 3);
    EXPECT_EQ(bar.rarity, BikePartRarity::Epic);
    EXPECT_EQ(bar.localizationKey, "CSV/Part_bar_t3_epic");
    EXPECT_EQ(ItemColorManager::GetColor("rough_sand", Colour::white).ToText(), "#E0AE72");
    // An id has to match exactly. With a blank in place of the underscore nothing is found, and
    // the colour passed in comes back.
    EXPECT_EQ(ItemColorManager::GetColor("rough sand", Colour::white), Colour::white);
    const RiderGearSet& plain = *RiderGearManager::GetRiderGearSet(RiderGearSet::defaultId);
    for (const RiderGearType garment : RiderGearManager::garments())
        EXPECT_EQ(RiderGearManager::GetRiderGearSetDecal(plain, garment)->brand,
                  RiderGearDecal::defaultBrand);
    // Set is not among the garments and has no decal, so the result is a null pointer here, while
    // the garments above can be dereferenced.
    EXPECT_EQ(RiderGearManager::GetRiderGearSetDecal(plain, RiderGearType::Set), nullptr);
}

TEST(Catalogues, FillInWhatAPartLeavesOut) {
    const SmallTables tables;
    // An empty tier takes the one from the line above, or 1 when there is none: the first part
    // gets 1, the third gets 4 from the second. The stats are not carried down in this way, so the
    // third part has speed 0.
    tables.Fill("Bike Upgrades - Engine",
                ",,Uncommon,,,,,,first,x_t3_mesh0_lod0,,,,,ff,,,,,,,,,,,,,,yes,\n"
                "4,,Rare Epic,1,2,3,4,5,second\n"
                ",,,,,,,,third\n");
    ASSERT_EQ(LoadTables(BikePartManager::Load), "");
    const auto& parts = BikePartManager::allParts();
    ASSERT_EQ(parts.size(), 3u);
    EXPECT_EQ(parts[0].tier, 1);
    // "Uncommon" ends up as Common, and of the two rarities in "Rare Epic" the first one counts.
    EXPECT_EQ(parts[0].rarity, BikePartRarity::Common);
    // The level of detail at the end of the mesh name is cut off.
    EXPECT_EQ(parts[0].meshes[0], "x_t3_mesh0");
    // A short colour is filled up with zeros in front, so "ff" is read as 0000ff, a blue. A colour
    // left empty is black.
    EXPECT_EQ(parts[0].surfaces[0].baseColor.ToText(), "#0000FF");
    EXPECT_EQ(parts[0].surfaces[1].baseColor, Colour::black);
    EXPECT_TRUE(parts[0].holeshotDevice);
    EXPECT_EQ(parts[1].rarity, BikePartRarity::Rare);
    EXPECT_EQ(parts[1].handling, 5);
    EXPECT_EQ(parts[2].tier, 4);
    EXPECT_EQ(parts[2].speed, 0);
}

TEST(Catalogues, SayWhereATableIsWrong) {
    const std::string engine = "Bike Upgrades - Engine.csv, line ", decal = "Bike - Decals.csv, line ";
    for (const auto& [engines, decals, place] : std::vector<std::array<std::string, 3>>{
             {"1,,,,,,,,a\n1,,,,,,,,a\n", "", engine + "4, cell 9: There are two of \"a\""},
             {"1,,Common\n", "", engine + "3, cell 9: The id is missing"},
             {"1,,,fast\n", "", engine + "3, cell 4: \"fast\" is not an integer"},
             {"1,,,,,,,,a,,,,,,pink\n", "", engine + "3, cell 15: \"pink\" is not a colour"},
             {"", "0,,Wheel,,a\n0,,frame,,b\n", decal + "4, cell 3: \"frame\" is not a bike part"},
         }) {
        const SmallTables tables;
        tables.Fill("Bike Upgrades - Engine", engines);
        tables.Fill("Bike - Decals", decals);
        EXPECT_EQ(LoadTables(BikePartManager::Load), place);
        // A failed load leaves no parts at all, not even the good ones read before the faulty
        // line, such as the first "a".
        EXPECT_TRUE(BikePartManager::allParts().empty());
    }
}

TEST(BikePart, ShowsWhatItsOwnerChose) {
    const SmallTables tables;
    tables.Fill("Bike Upgrades - Engine", "1,,,,,,,,engine,,,,,,ff0000,00ff00\n");
    tables.Fill("Bike - Decals", "0,,Engine,,flames,front,rear\n");
    tables.Fill("Bike - Colors", "1,,blue,0000ff\n");
    ASSERT_EQ(LoadTables(BikePartManager::Load), "");
    ASSERT_EQ(LoadTables(ItemColorManager::Load), "");
    const BikePart& part = *BikePartManager::GetBikePart("engine");
    ZarvoNet::Qrux::UserData::Equipment equipment;
    equipment.overrideBikePartColor1["engine"] = "blue";
    // A colour id that the table does not know is passed over, so surface 0 keeps the part's own
    // red.
    equipment.overrideBikePartColor0["engine"] = "a colour of another version";
    equipment.overrideBikePartDecal["engine"] = "flames";
    // LookIn gives a changed copy. The catalogue's part is shared by all who look it up, and the
    // last check sees that it is still green.
    const BikePart look = part.LookIn(equipment);
    EXPECT_EQ(look.surfaces[0].baseColor.ToText(), "#FF0000");
    EXPECT_EQ(look.surfaces[1].baseColor.ToText(), "#0000FF");
    EXPECT_EQ(look.surfaces[1].decal, "rear");
    EXPECT_EQ(part.surfaces[1].baseColor.ToText(), "#00FF00");
}

TEST(BikePart, BorrowsTheLooksOfTheFirstOneOfItsType) {
    const SmallTables tables;
    const auto& folder = Engine::Application::Current().options.assetsFolder;
    // Only the engine's first part gets a texture, so an Ecu has nothing to borrow.
    Engine::ReplaceFile(folder / "textures/BikeParts/engine_t1_basediffuse0.png",
                        Engine::Image(4, 2).ToPng());
    Engine::Component& listener = Engine::Application::Current().helper();
    const auto load = [&](BikePartType type, const std::string& name) {
        BikePart part{.type = type};
        part.surfaces[0].baseDiffuse = name;
        const auto texture = part.LoadBaseDiffuseTexture(listener, 0);
        // The texture is delivered by a frame, and its value can be read only after that.
        Engine::Application::Current().RunFrame();
        return texture.value();
    };
    EXPECT_TRUE(load(BikePartType::Engine, "of another version"));
    EXPECT_TRUE(load(BikePartType::Engine, "engine_t1_basediffuse0"));
    EXPECT_FALSE(load(BikePartType::Ecu, "of another version"));
    // An empty name means that the part has no texture, and nothing is borrowed for it.
    EXPECT_FALSE(load(BikePartType::Engine, ""));
}
