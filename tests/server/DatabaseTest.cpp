/*
 * Checks that a query row fills a described struct by column name: text holding a JSON array fills
 * a vector, a member without a column keeps its default, and a column without a member throws.
 */
#include "engine/data/Describe.h"
#include "server/Database.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

struct Gate {
    std::string name;
    int width = 3;
    std::optional<bool> isOpen;
    std::vector<int> hours;

    ENGINE_DESCRIBE(Gate, (), name, width, isOpen, hours)
};

TEST(Database, ReadsRecordsByTheNamesOfTheirColumns) {
    const TemporaryFolder folder;
    BackEnd::Database database(folder.path / "gates.sqlite");
    const auto gate = database.Find<Gate>("SELECT '[9,17]' AS hours, NULL AS isOpen, 'East' AS name");
    ASSERT_TRUE(gate);
    EXPECT_EQ(gate->name, "East");
    EXPECT_EQ(gate->width, 3);  // has no column
    EXPECT_EQ(gate->isOpen, std::nullopt);
    EXPECT_EQ(gate->hours, (std::vector{9, 17}));
    // The optional must tell 0, a present false, from the NULL above.
    EXPECT_EQ(database.Find<Gate>("SELECT 0 AS isOpen")->isOpen, false);
    EXPECT_THROW(database.Find<Gate>("SELECT 'East' AS town"), std::runtime_error);
}

}  // namespace
