#pragma once

#include "engine/core/Application.h"
#include "engine/core/Promise.h"
#include "tests/TemporaryFolder.h"

#include <string>

/// Runs until a catalogue is loaded; gives the reason when it could not be.
std::string LoadTables(Engine::Promise<> (*load)(Engine::Component&));

/// A program whose design tables are all empty until a test writes them.
class SmallTables {
public:
    SmallTables();
    void Write(const std::string& name, const std::string& text) const;
    /// Writes lines below the headings that the table has in the game.
    void Fill(const std::string& name, const std::string& lines) const;

private:
    TemporaryFolder folder;
    Engine::Application application;
};
