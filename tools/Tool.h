#pragma once

#include "engine/core/Files.h"
#include "tools/Project.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <string_view>

/// What a developer program does, as main() would. What it raises is printed, and the program has failed.
int Run(int argumentCount, char** arguments);

/// Among the assets of a program that was installed without its source: what Help gives there.
constexpr const char* helpElsewhere = "help.txt";

/// The top of the program's source, which tells its use: "./tool film LEVEL FOLDER: takes pictures of..."
inline std::string Help() {
    std::ifstream source(InProject("tools") / std::filesystem::path(__BASE_FILE__).filename());
    if (!source) return Engine::ReadFile(InProject("assets") / helpElsewhere);
    std::string help;
    for (std::string line; std::getline(source, line) && line.starts_with("//");)
        help += line.substr(std::min<size_t>(line.size(), 3)) + '\n';
    return help;
}

/// Somebody has called the program in a way that means nothing, and reads in one line what he can do.
struct Misuse : std::runtime_error {
    using std::runtime_error::runtime_error;
    Misuse() : Misuse("usage: " + Help().substr(0, Help().find(':'))) {}
};

/// Wants so many arguments, without the program's name.
inline void RequireArguments(int argumentCount, int least, int most) {
    if (argumentCount <= least || argumentCount > most + 1) throw Misuse();
}

/// An argument that has to be a number from 0 on.
template <class Number>
Number NumberOf(std::string_view argument) {
    Number number{};
    const auto [end, error] = std::from_chars(argument.data(), argument.data() + argument.size(), number);
    if (error == std::errc::result_out_of_range)
        throw Misuse('"' + std::string(argument) + "\" is too large");
    if (error != std::errc() || end != argument.data() + argument.size() || !std::isdigit(argument[0]))
        throw Misuse('"' + std::string(argument) + "\" is no number from 0 on");
    return number;
}

int main(int argumentCount, char** arguments) {
    if (argumentCount > 1 && std::string(arguments[1]) == "--help") {
        std::fputs(Help().c_str(), stdout);
        return 0;
    }
    try {
        return Run(argumentCount, arguments);
    } catch (const std::exception& error) {
        std::cout.flush();
        std::fprintf(stderr, "%s\n", error.what());
        return dynamic_cast<const Misuse*>(&error) ? 2 : 1;
    }
}
