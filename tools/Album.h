#pragma once

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/draw/Screen.h"
#include "engine/math/Vector.h"
#include "tests/flows/DoubleClicks.h"
#include "tests/flows/Flaws.h"
#include "tests/flows/Reach.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

/// A kind of screen that the game runs on.
struct Shape {
    std::string name;
    glm::ivec2 pixels;
};
inline const std::vector<Shape> shapes{
    {"wide", {1280, 720}}, {"tablet", {1024, 768}}, {"phone", {1680, 720}}};

/// Looks at screens one by one, and prints what is wrong on each. Only those are wanted whose names have all
/// the words.
class Album {
public:
    const std::filesystem::path folder;  ///< for their pictures; with "--clicks" or "--arrows" none
    const std::vector<std::string> words;
    bool hasTaken = false;

    /// From "FOLDER [WORD...]", as the program was called.
    Album(int count, char** arguments) : folder(arguments[1]), words(arguments + 2, arguments + count) {
        if (!isForClicks() && !isForArrows()) create_directories(folder);
    }

    bool isForClicks() const { return folder == "--clicks"; }
    bool isForArrows() const { return folder == "--arrows"; }
    bool IsWanted(const std::string& name) const {
        return std::ranges::all_of(words, [&](const auto& word) { return name.find(word) != name.npos; });
    }
    /// Takes its picture as soon as everything has come to rest, or tries everything on it.
    void Take(const std::string& name, const std::function<void()>& open) {
        hasTaken = true;
        constexpr double seconds = 1.5;
        std::vector<std::string> flaws;
        if (isForClicks()) {
            flaws = clicks.FindFaults(open);
        } else {
            open();
            Engine::Application::Current().RunFor(seconds);
            if (isForArrows()) {
                flaws = FindOutOfReach();
            } else {
                Engine::ReplaceFile(folder / (name + ".png"), Engine::Screen::Capture().ToPng());
                flaws = FindFlaws();
            }
        }
        std::printf("%s\n", name.c_str());
        for (const std::string& flaw : flaws) std::printf("    %s\n", flaw.c_str());
        std::fflush(stdout);
    }

private:
    DoubleClicks clicks;
};
