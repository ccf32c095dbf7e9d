/*
 * Loads a level and, by the same id, its meta data from the folder Meta beside that of the data.
 */
#include "tools/shipping/ShippedTrack.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"

#include <cstdio>

ShippedTrack::ShippedTrack(const std::filesystem::path& file)
    : file(file), level(LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(file))) {
    // Two stems take off two endings.
    const std::string id = file.stem().stem().string();
    meta = Engine::Json::Read<LevelMeta>(
        Engine::ReadFile(file.parent_path().parent_path() / "Meta" / (id + ".meta.qrux")));
    // "zone2-13" gives 2 and 13; with fewer than two numbers both become 0.
    if (std::sscanf(id.c_str(), "zone%d-%d", &zone, &number) != 2) zone = number = 0;
}
