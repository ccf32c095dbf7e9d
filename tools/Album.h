#pragma once

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/draw/Screen.h"
#include "engine/math/Vector.h"
#include "tests/flows/Flaws.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

/// A kind of screen that the game runs on.
struct Shape {
    std::string name;
    glm::ivec2 pixels;
};
inline const std::vector<Shape> shapes{
    {"wide", {1280, 720}}, {"tablet", {1024, 768}}, {"phone", {1680, 720}}};

/// A folder for pictures of screens. Only those are wanted whose names have all the words.
class Album {
public:
    const std::filesystem::path folder;
    const std::vector<std::string> words;
    bool hasTaken = false;

    /// From "FOLDER [WORD...]", as the program was called.
    Album(int count, char** arguments) : folder(arguments[1]), words(arguments + 2, arguments + count) {
        create_directories(folder);
    }

    bool IsWanted(const std::string& name) const {
        return std::ranges::all_of(words, [&](const auto& word) { return name.find(word) != name.npos; });
    }
    /// Takes the screen as soon as everything has come to rest, and prints what is wrong on it.
    void Take(const std::string& name) {
        hasTaken = true;
        constexpr double seconds = 1.5;
        Engine::Application::Current().RunFor(seconds);
        Engine::ReplaceFile(folder / (name + ".png"), Engine::Screen::Capture().ToPng());
        std::printf("%s\n", name.c_str());
        for (const std::string& flaw : FindFlaws()) std::printf("    %s\n", flaw.c_str());
        std::fflush(stdout);
    }
};
