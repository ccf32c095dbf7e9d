/*
 * Reads the leagues from a design table and looks them up by number. LoadRankings fills a map
 * sorted by number, whose last entry is therefore the highest league; maxRank and GetRanking both
 * rely on that. Until loading has finished, maxRank gives 0 and GetRanking an empty league.
 */
#include "game/economy/VersusRanking.h"

#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "game/economy/DesignTable.h"

#include <map>

namespace VersusRanking {
namespace {
Engine::PerRun<std::map<int, Ranking>> allRankings;
}

Engine::Promise<> LoadRankings(Engine::Component& listener) {
    std::map<int, Ranking> all;
    std::vector<DesignTable> tables{{"Versus Ranking.csv", 7, 1, [&](CSVReaderStreamingAssets& line) {
                                         Ranking ranking{.tierNumber = line.At("Tier").GetNextInt(0)};
                                         // Without this check, the assignment below would silently
                                         // replace the first league by the second.
                                         if (all.contains(ranking.tierNumber))
                                             throw Engine::FormatError(
                                                 "There are two leagues of this number");
                                         ranking.name = line.At("Name").GetNextString();
                                         ranking.localizationKey = line.At("Text").GetNextLocalizationKey();
                                         ranking.badgeAsset = line.At("Badge").GetNextString();
                                         // The trophies that the server goes by, for designers to see.
                                         line.At("First trophy").GetNextInt(0);
                                         line.At("Last trophy").GetNextInt(0);
                                         all[ranking.tierNumber] = std::move(ranking);
                                     }}};
    // The lines go into a local map, so when reading throws, the leagues loaded before stay as
    // they were.
    co_await DesignTable::Read(listener, std::move(tables));
    *allRankings = std::move(all);
}

int maxRank() {
    return allRankings->empty() ? 0 : allRankings->rbegin()->first;
}

const Ranking& GetRanking(int tier) {
    // Static, because a reference to it is returned.
    static const Ranking none;
    if (const auto found = allRankings->find(tier); found != allRankings->end()) return found->second;
    Engine::Log::Error("Can't find versus rank " + std::to_string(tier));
    // With leagues 1 to 5, asking for 9 gives league 5.
    return allRankings->empty() ? none : allRankings->rbegin()->second;
}

}  // namespace VersusRanking
