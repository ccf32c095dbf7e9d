/*
 * Checks that opening a Storage brings a database of an older layout up to the present one, and
 * that it refuses a database with a higher version. Each dump becomes a file through plain
 * Database and is then opened through Storage, whose tables must be described exactly like those
 * of a new file. The dumps have to hold the same few rows, as one set of queries is put to all of
 * them afterwards.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "server/Board.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"

#include <cctype>
#include <set>

#include <gtest/gtest.h>

using BackEnd::Board;

namespace {

std::filesystem::path databases() {
    return Engine::Application::Options().assetsFolder.parent_path() / "tests/server/databases";
}

// All that SQLite knows of the tables but the order of their columns.
std::set<std::string> DescribeTables(BackEnd::Database& database) {
    std::set<std::string> lines;
    for (std::string& line : database.Select<std::string>(R"(
            SELECT format('%s %d %d: %s %s %d %s %d', tables.name, wr, strict, columns.name, columns.type,
                          "notnull", dflt_value, pk)
                FROM pragma_table_list AS tables, pragma_table_xinfo(tables.name) AS columns
                WHERE tables.schema = 'main'
            UNION ALL
            SELECT format('%s: %s %d %s %s', tables.name, origin, "unique",
                          (SELECT group_concat(name || ' ' || coll) FROM pragma_index_xinfo(indexes.name)),
                          (SELECT sql FROM sqlite_schema WHERE name = indexes.name))
                FROM pragma_table_list AS tables, pragma_index_list(tables.name) AS indexes
                WHERE tables.schema = 'main'
            UNION ALL
            SELECT sql FROM sqlite_schema WHERE type = 'trigger')")) {
        // This also reaches the SQL text of indexes and triggers, so a different indentation or
        // line break there does not count as a different schema.
        std::erase_if(line, [](char letter) { return std::isspace(letter); });
        lines.insert(std::move(line));
    }
    return lines;
}

// Whoever changes a table without a step fails here, and so does a step that needs what a database lacks.
TEST(Schema, BringsTheDatabasesOfOlderServersUpToDate) {
    const TemporaryFolder folder;
    const auto ofToday = BackEnd::Storage(folder.path / "new.sqlite").Read(DescribeTables);
    for (const auto& dump : std::filesystem::directory_iterator(databases())) {
        SCOPED_TRACE(dump.path());
        const auto file = folder.path / dump.path().filename();
        // The temporary Database closes the file at the end of this statement, before Storage
        // opens it and upgrades it.
        BackEnd::Database(file).Execute(Engine::ReadFile(dump.path()).c_str());
        BackEnd::Storage(file).Read([&](BackEnd::Database& database) {
            EXPECT_EQ(DescribeTables(database), ofToday);
            EXPECT_EQ(database.Find<int>("SELECT earned - spent FROM counters WHERE userId = 'anna'"), 54);
            EXPECT_EQ(database.Find<std::string>("SELECT name FROM levels WHERE attempts = 7"), "Hills");
            EXPECT_EQ(database.Find<int>("SELECT edited FROM drafts WHERE userId = 'anna'"), 9);
            EXPECT_EQ(database.Find<int>("SELECT size FROM blobs WHERE userId = 'bo'"), 3);
            EXPECT_EQ(Board(database, "hills").FindPlace("bo").rank, 2);
            // He has a time on one of its two tracks.
            EXPECT_EQ(Board(database, "event12|overall").FindTime("bo"), std::nullopt);
            EXPECT_EQ(Board(database, "event12|overall").FindPlace("anna").players, 1);
            EXPECT_EQ(Board(database, "event12|overall|SE").FindTime("anna"), 80);
        });
    }
}

TEST(Schema, LeavesADatabaseOfANewerServerAlone) {
    const TemporaryFolder folder;
    const auto file = folder.path / "server.sqlite";
    // Storage first creates a database of today's layout, and the change then raises its version,
    // so that only the next opening meets a version it does not know.
    BackEnd::Storage(file).Change([](BackEnd::Database& database) {
        database.Execute("CREATE TABLE future (x); PRAGMA user_version = 999");
    });
    EXPECT_THROW(BackEnd::Storage{file}, BackEnd::Database::TooNew);
    // Plain Database can still look into the file that Storage refuses. The 999 shows that the
    // refused opening did not write its own version over it.
    EXPECT_EQ(BackEnd::Database(file).Find<int>("PRAGMA user_version"), 999);
}

}  // namespace
