/*
 * Gives each test a new temporary folder, an application that uses it as its assets folder, and a
 * way to fill it; the folder is deleted afterwards.
 */
#pragma once

#include "engine/core/Application.h"
#include "engine/core/Files.h"

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

/// A test with an assets folder of its own, which it fills itself.
class AssetsTest : public testing::Test {
protected:
    ~AssetsTest() override { std::filesystem::remove_all(folder); }

    std::string Write(const std::string& path, const std::string& content) {
        Engine::ReplaceFile(folder / path, content);
        return folder / path;
    }

    // Must stay declared before application, whose settings need the path. mkdtemp replaces the
    // X's within name itself.
    const std::filesystem::path folder = [] {
        std::string name = testing::TempDir() + "qrux-XXXXXX";
        return std::filesystem::path(mkdtemp(name.data()));
    }();
    Engine::Application application{{.dataFolder = {}, .assetsFolder = folder}};
};
