#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelMeta.h"

/// The catalogue of levels. Whoever wants to race asks for one by its id, and it comes from the game's own
/// files, from what was downloaded before or from the server. A promise belongs to its listener, and is
/// rejected with a text when there is no such level or no way to get it.
///
/// Shipped levels are published ones that come with the game. In assets/data/Levels, "levels.json" lists
/// their ids; "Meta" and "Data" hold what belongs to each of them. `./tool ship` makes them.
class LevelManager : public Engine::Component {
public:
    using Meta = std::shared_ptr<LevelMeta>;  ///< shared by all who show or race the level
    using Metas = Engine::OrderedMap<std::string, Meta>;

    /// What "levels.json" holds.
    struct BundledLevels {
        std::vector<std::string> levels;  ///< ids
        ENGINE_DESCRIBE(BundledLevels, (), levels)
    };

    Metas bundledLevels;  ///< the shipped levels by id
    Metas cachedLevels;   ///< what has been met in this run by id

    /// Fills the list of shipped levels. One that cannot be read is left out; without the list the promise is
    /// rejected, and the game goes on.
    static Engine::Promise<> LoadBundledLevels(Engine::Component& listener);

    /// Keeps a meta for this run, in the place of an older one.
    static void Cache(Meta meta);
    /// What was met in this run, else a shipped one, else none.
    static Meta GetCachedLevelMeta(std::string_view levelId);

    static Engine::Promise<Meta> LoadLevelMeta(Engine::Component& listener, std::string levelId);
    /// Many with one request at most. Those that the server does not know are missing.
    static Engine::Promise<Metas> LoadLevelMetas(Engine::Component& listener,
                                                 std::vector<std::string> levelIds);
    /// One page of a player's tracks, whose metas are kept for this run.
    static Engine::Promise<ZarvoNet::API::Qrux::GetPublishedLevelsFromUser::Response>
    FetchPublishedLevelsFromUser(Engine::Component& listener, const std::string& userId,
                                 ZarvoNet::API::Qrux::PublishedLevel::Order order,
                                 const std::optional<std::string>& cursor = std::nullopt);

    /// Any published track. Its meta is kept for this run.
    static Engine::Promise<Meta> FetchRandomPublishedLevel(Engine::Component& listener);
    /// The same for one of a pack, but not the one that was played last.
    static Engine::Promise<Meta> FetchRandomLevelFromPack(Engine::Component& listener, std::string packId,
                                                          std::string lastTrackId);

    static Engine::Promise<LevelData> LoadLevelData(Engine::Component& listener, const std::string& levelId);
    /// Looks on the device first, and keeps there what it has to download.
    static Engine::Promise<LevelData> LoadLevelData(Engine::Component& listener, Meta meta);

    /// A small hilly track that needs neither files nor the server. It is always the same.
    static LevelData GenerateLevelData(Meta meta);
    /// The same as a promise, for those who wait for any kind of level; with an empty meta.
    static Engine::Promise<LevelData> DeferredGenerateLevelData(Engine::Component& listener);
};
