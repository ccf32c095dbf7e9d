/*
 * Packs a level's runs into one file and reads them back in the same order, on which the indices
 * in the header rely.
 */
#include "game/levels/RivalRuns.h"

#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"
#include "engine/data/Stream.h"
#include "game/foundation/Packing.h"

namespace RivalRuns {

std::filesystem::path FileOf(const std::string& levelId) {
    return "Levels/Rivals/" + levelId + ".qrux";
}

std::string Write(const Runs& runs) {
    Engine::MemoryStream stream;
    Engine::BinaryWriter writer(stream);
    for (const auto& run : runs) run->Serialize(writer);
    return Utils::Packing::Pack(stream.content);
}

Runs Read(std::string_view file) {
    Engine::MemoryStream stream(Utils::Packing::Unpack(file));
    Engine::BinaryReader reader(stream);
    // No count is stored: each Replay takes its own part of the stream until nothing remains.
    Runs runs;
    while (stream.remaining() > 0) runs.push_back(std::make_shared<Replay>(reader, 0));
    return runs;
}

}  // namespace RivalRuns
