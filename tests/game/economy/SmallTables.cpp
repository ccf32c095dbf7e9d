/*
 * Runs the game with tables that a test fills itself. The constructor makes an empty file for each
 * .csv of the default assets folder, Write replaces the text of one, and Fill first takes over the
 * headings of the original. LoadTables then tells whether a catalogue could be loaded from them.
 */
#include "tests/game/economy/SmallTables.h"

#include <fstream>

namespace fs = std::filesystem;

std::string LoadTables(Engine::Promise<> (*load)(Engine::Component&)) {
    Engine::Application& application = Engine::Application::Current();
    const auto loaded = load(application.helper());
    // Ten frames are the limit, so a load that never settles gives "pending" and does not hang the
    // test.
    for (int frame = 0; loaded.isPending() && frame < 10; ++frame) application.RunFrame();
    return loaded.isRejected() ? loaded.failure().message : loaded.isResolved() ? "" : "pending";
}

SmallTables::SmallTables() : application({.assetsFolder = folder.path}) {
    fs::create_directory(folder.path / "data");
    for (const auto& table : fs::directory_iterator(Engine::Application::Options().assetsFolder / "data"))
        if (table.path().extension() == ".csv") Write(table.path().stem(), "");
}

void SmallTables::Fill(const std::string& name, const std::string& lines) const {
    std::ifstream table(Engine::Application::Options().assetsFolder / "data" / (name + ".csv"));
    std::string headings, line;
    // The first line of some is a title, which is one cell alone.
    do {
        std::getline(table, line);
        headings += line + '\n';
    } while (line.ends_with(",,,"));
    Write(name, headings + lines);
}

void SmallTables::Write(const std::string& name, const std::string& text) const {
    std::ofstream(folder.path / "data" / (name + ".csv")) << text;
}
