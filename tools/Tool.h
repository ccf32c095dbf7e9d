#pragma once

#include "tools/Project.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fstream>
#include <iostream>
#include <string>

/// What a developer program does, as main() would. What it raises is printed, and the program has failed.
int Run(int argumentCount, char** arguments);

/// --help shows the top of the program's source, which tells its use.
int main(int argumentCount, char** arguments) {
    if (argumentCount > 1 && std::string(arguments[1]) == "--help") {
        std::ifstream source(InProject("tools") / std::filesystem::path(__BASE_FILE__).filename());
        for (std::string line; std::getline(source, line) && line.starts_with("//");)
            std::puts(line.substr(std::min<size_t>(line.size(), 3)).c_str());
        return 0;
    }
    try {
        return Run(argumentCount, arguments);
    } catch (const std::exception& error) {
        std::cout.flush();
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
