/*
 * Finds the build's number in the BuildManifest resource and falls back to the version when there
 * is none.
 */
#include "game/foundation/BuildInfo.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace {

struct BuildManifest {
    static constexpr std::string_view assetFiles = "data/*.json";
    static std::shared_ptr<BuildManifest> LoadAsset(const std::string& file) {
        return std::make_shared<BuildManifest>(Engine::Json::Read<BuildManifest>(Engine::ReadFile(file)));
    }

    std::string buildNumber;

    ENGINE_DESCRIBE(BuildManifest, (), buildNumber)
};

}  // namespace

std::string BuildInfo::buildNumber() {
    const auto manifest = Engine::Resources::Load<BuildManifest>("BuildManifest");
    // A missing manifest and an empty number both lead to the version, here "0.5.1059" from 0, 5
    // and 1059.
    return manifest && !manifest->buildNumber.empty() ? manifest->buildNumber : version;
}
