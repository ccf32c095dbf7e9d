/*
 * Supplies levels and their metas from memory, from files and from the server. The metas live in
 * two maps of the LevelManager service, one for bundled levels and one for those that came from
 * elsewhere. LoadLevelData leads from a meta to its track: the bundled file, then an earlier
 * download, then a new one, which is saved for the next time. Bundled files are considered only
 * once LoadBundledLevels has entered their metas. GenerateLevelData needs none of this and makes
 * its track in place.
 */
#include "game/levels/LevelManager.h"

#include "engine/core/Random.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/Cached.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/RunRules.h"

#include <algorithm>

using Engine::Component;
using Engine::Promise;
using Utils::Path;
using Utils::FileUtil::LoadJsonFile;
using Utils::PathUtil::FileNameOf;
using namespace ZarvoNet::API::Qrux;

namespace {

// Both requests for a random level end here, so that a later look-up by id finds the level without
// asking again.
LevelManager::Meta KeepMeta(const GetRandomPublishedLevel::Response& answer) {
    const auto meta = std::make_shared<LevelMeta>(answer.level);
    LevelManager::Cache(meta);
    return meta;
}

// Players have built it and ridden there.
LevelData ReadPublished(LevelManager::Meta meta, std::string bytes) {
    LevelData level = LevelDataFormat::Read(std::move(meta), std::move(bytes));
    const RunRules rules(level);
    // Removes the runs that do not fit the rules made from this very level; the track itself
    // stays.
    std::erase_if(level.replays, [&](const auto& run) { return !rules.Fits(*run); });
    return level;
}

}  // namespace

Promise<> LevelManager::LoadBundledLevels(Component& listener) {
    BundledLevels list;
    try {
        list = co_await LoadJsonFile<BundledLevels>(listener, GamePaths::bundledLevels());
    } catch (const Engine::Rejection& rejection) {
        Engine::Log::Warning("Error loading bundled levels: " + rejection.failure.message);
        throw;
    }
    // All files are requested before the first is waited for, and their promises are kept for
    // AllSettled below.
    std::vector<Promise<LevelMeta>> metas;
    for (const std::string& id : list.levels) {
        const Path file = GamePaths::bundledLevelMetas().WithFileName(FileNameOf(id) + ".meta.qrux");
        metas.push_back(LoadJsonFile<LevelMeta>(listener, file));
        metas.back()
            .Done([](const LevelMeta& meta) {
                // The key is the id inside the meta, not the name in the list that led to the
                // file.
                Engine::Service<LevelManager>().bundledLevels[meta.id] = std::make_shared<LevelMeta>(meta);
            })
            .Fail([file](const Engine::Failure& failure) {
                Engine::Log::Warning("Unable to load bundled level at path: " + file.unsafePath().string() +
                                     ": " + failure.message);
            });
    }
    // Waits for the failed ones as well. A meta that cannot be loaded is logged and missing from
    // the map, but does not reject the whole; a missing list does.
    co_await Engine::AllSettled(metas);
}

void LevelManager::Cache(Meta meta) {
    // Replaces an older meta of the same id. Whoever still holds the older one keeps it.
    Engine::Service<LevelManager>().cachedLevels[meta->id] = std::move(meta);
}

LevelManager::Meta LevelManager::GetCachedLevelMeta(std::string_view levelId) {
    // Fetched metas win over bundled ones here, while LoadLevelMeta looks in the opposite order.
    // Nothing is requested; an id in neither map gives null.
    for (const Metas* metas :
         {&Engine::Service<LevelManager>().cachedLevels, &Engine::Service<LevelManager>().bundledLevels})
        if (const auto found = metas->find(levelId); found != metas->end()) return found->second;
    return nullptr;
}

Promise<LevelManager::Meta> LevelManager::LoadLevelMeta(Component& listener, std::string levelId) {
    if (levelId.empty()) throw std::invalid_argument("Track id is null or empty.");
    for (const Metas* metas :
         {&Engine::Service<LevelManager>().bundledLevels, &Engine::Service<LevelManager>().cachedLevels})
        if (const auto found = metas->find(levelId); found != metas->end()) co_return found->second;
    // Neither map has the id, so the meta is fetched by it and then kept, which lets the next call
    // end in the loop above.
    Cached<LevelMeta> wanted;
    wanted.data.id = levelId;
    const auto meta = std::make_shared<LevelMeta>(co_await wanted.Get(listener));
    Cache(meta);
    co_return meta;
}

Promise<LevelManager::Metas> LevelManager::LoadLevelMetas(Component& listener,
                                                          std::vector<std::string> levelIds) {
    // A reference, not a copy: the metas that the answer brings are seen through it in the loop at
    // the end. Bundled levels do not count as known here.
    const Metas& known = Engine::Service<LevelManager>().cachedLevels;
    // A single unknown id sends the request for all of them, so with two of three known the answer
    // may renew those two as well.
    if (!std::ranges::all_of(levelIds, [&](const auto& id) { return known.contains(id); })) {
        const GetPublishedLevelsFromIds::Request request{.levelIds = levelIds};
        const auto answer = co_await GetPublishedLevelsFromIds::SendRequest(listener, request);
        for (const auto& [id, level] : answer.levels) Cache(std::make_shared<LevelMeta>(level));
    }
    Metas metas;
    // Ids that are still unknown are left out without an error, so the result may be smaller than
    // the list. An id given twice yields one entry.
    for (const std::string& id : levelIds)
        if (const auto found = known.find(id); found != known.end()) metas[id] = found->second;
    co_return metas;
}

Promise<GetPublishedLevelsFromUser::Response> LevelManager::FetchPublishedLevelsFromUser(
    Component& listener, const std::string& userId, PublishedLevel::Order order,
    const std::optional<std::string>& cursor) {
    return GetPublishedLevelsFromUser::SendRequest(listener,
                                                   {.userId = userId, .order = order, .cursor = cursor})
        .Done([](const GetPublishedLevelsFromUser::Response& answer) {
            // The metas are kept on the side; the caller still gets the answer itself.
            for (const PublishedLevel& level : answer.levels) Cache(std::make_shared<LevelMeta>(level));
        });
}

Promise<LevelManager::Meta> LevelManager::FetchRandomPublishedLevel(Component& listener) {
    return GetRandomPublishedLevel::SendRequest(listener, {}).Then(listener, KeepMeta);
}

Promise<LevelManager::Meta> LevelManager::FetchRandomLevelFromPack(Component& listener, std::string packId,
                                                                   std::string lastTrackId) {
    return GetRandomLevelFromPack::SendRequest(listener, {std::move(packId), std::move(lastTrackId)})
        .Then(listener, KeepMeta);
}

Promise<LevelData> LevelManager::LoadLevelData(Component& listener, const std::string& levelId) {
    return LoadLevelMeta(listener, levelId).Then(listener, [&listener](const Meta& meta) {
        return LoadLevelData(listener, meta);
    });
}

Promise<LevelData> LevelManager::LoadLevelData(Component& listener, Meta meta) {
    const std::string name = FileNameOf(meta->id) + ".data.qrux";
    const Path downloaded = GamePaths::cachedLevels().WithFileName(name);
    // Pairs each file with the function that reads it. Downloads go through ReadPublished, which
    // checks their runs; bundled files may be packed and go through ReadShipped.
    std::vector<std::pair<Path, decltype(&ReadPublished)>> files{{downloaded, ReadPublished}};
    // Put in front, so that the bundled file is preferred to a download of the same level.
    if (Engine::Service<LevelManager>().bundledLevels.contains(meta->id))
        files.insert(files.begin(),
                     {GamePaths::bundledLevelDatas().WithFileName(name), LevelDataFormat::ReadShipped});
    for (const auto& [file, read] : files) {
        if (!file.Exists()) continue;
        // A file that cannot be read is logged, and the loop goes on to the next one; after the
        // last, the level is downloaded anew.
        try {
            const std::string bytes = co_await Utils::FileUtil::LoadFile(listener, file);
            co_return read(meta, bytes);
        } catch (const std::exception& error) {
            Engine::Log::Warning("The level at " + file.unsafePath().string() +
                                 " cannot be read: " + error.what());
        }
    }

    const DownloadLevel::Request request{.levelId = meta->id};
    const auto download = DownloadLevel::SendRequest(listener, request);
    const ZarvoNet::ZNFile file = co_await download;
    // Read before it is saved, so a download that cannot be read raises its error here and leaves
    // no file behind.
    const LevelData level = ReadPublished(meta, file.data);
    // What is saved is the level written anew, without the runs that ReadPublished removed, and
    // not the bytes that arrived.
    Utils::FileUtil::SaveFile(downloaded, LevelDataFormat::Write(level));
    co_return level;
}

LevelData LevelManager::GenerateLevelData(Meta meta) {
    constexpr int seed = 4;
    constexpr int points = 10, firstHill = 2, lastHill = 6;
    // The seed is fixed, and the numbers are drawn in a set order: one more draw in the loop
    // changes the rest of the track.
    Engine::Random random(seed);
    TrackMaterial material = TrackMaterial::Dirt;

    LevelData level(std::move(meta));
    level.seed = seed;
    level.trackData.laps = 3;
    level.trackData.points = {
        std::make_shared<TrackPoint>(TrackPoint{{0, 0, 0}, {-10, 0, 0}, {10, 0, 0}, material})};
    for (int i = 1; i < points; ++i) {
        // Points 2 to 6 get random heights; those before and behind stay at 0, so that the track
        // begins and ends level.
        const float y = i >= firstHill && i <= lastHill ? random.Float(-5, 5) : 0;
        // Point 1 lies at 20 and the eight others follow at 8 to 10 each, which puts the last one
        // between 84 and 100.
        const float x = level.trackData.right() + (i == 1 ? 20 : random.Float(8, 10));
        // The material stays for the following points until another draw falls below 0.1.
        if (random.Float() < 0.1f) material = static_cast<TrackMaterial>(random.Int(0, 4));
        // The handles reach 3 to either side. Two of them take 6 of a gap of at least 8, so those
        // of neighbours do not overlap.
        level.trackData.points.push_back(
            std::make_shared<TrackPoint>(TrackPoint{{x, y, 0}, {-3, 0, 0}, {3, 0, 0}, material}));
    }
    return level;
}

// The same level as a promise, for callers that wait for one; it has a new meta of its own each
// time.
Promise<LevelData> LevelManager::DeferredGenerateLevelData(Component&) {
    co_return GenerateLevelData(std::make_shared<LevelMeta>());
}
