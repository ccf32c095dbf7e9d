/*
 * Reads nations and their regions from two CSV tables and answers lookups by id. LoadNations
 * builds the whole list on its own, nations first because each region is attached to its nation,
 * and only then moves it into the shared list. Until that is filled, nations() throws, and so does
 * GetNation for an id that is not empty.
 */
#include "game/backend/UserNation.h"

#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "engine/data/Localisation.h"
#include "game/foundation/CSVReaderStreamingAssets.h"

#include <algorithm>

namespace ZarvoNet::Qrux {
namespace {

Engine::PerRun<std::vector<UserNation>> loadedNations;

// Gives a pointer into the vector itself, const if the vector is, or null when no id matches. It
// is valid only until the vector grows or is replaced.
template <class Places>
auto Find(Places& places, std::string_view id) {
    const auto found = std::ranges::find(places, id, &Places::value_type::id);
    return found == places.end() ? nullptr : &*found;
}

// Ids must be unique within one list. Regions are kept per nation, so two nations may each have a
// region with the same id.
template <class T>
void Add(std::vector<T>& places, T place) {
    if (Find(places, place.id)) throw Engine::FormatError("There are two of " + place.id);
    places.push_back(std::move(place));
}

}  // namespace

Engine::Promise<> UserNation::LoadNations(Engine::Component& listener) {
    std::vector<UserNation> all;
    CSVReaderStreamingAssets nationTable("Nations.csv", 3), regionTable("Regions.csv", 4);
    co_await nationTable.LoadFile(listener, [&] {
        while (nationTable.ReadNextLine()) {
            UserNation nation{.id = nationTable.GetNextString()};
            nation.name = nationTable.GetNextString();
            nation.nativeName = nationTable.GetNextString();
            if (!nation.id.empty()) Add(all, std::move(nation));
        }
    });
    co_await regionTable.LoadFile(listener, [&] {
        while (regionTable.ReadNextLine()) {
            const std::string nationId = regionTable.GetNextString();
            UserRegion region{.id = regionTable.GetNextString()};
            region.name = regionTable.GetNextString();
            region.nativeName = regionTable.GetNextString();
            // Lines without a nation id are skipped, but one that names a nation absent from the
            // first table is an error. The region's columns are read before this check, in the
            // order of the table.
            if (nationId.empty()) continue;
            UserNation* nation = Find(all, nationId);
            if (!nation) throw Engine::FormatError("There is no nation " + nationId);
            Add(nation->regions, std::move(region));
        }
    });
    *loadedNations = std::move(all);
}

std::string UserNation::localizedName() const {
    const std::string own = Engine::Localisation::Text("Nation/" + id);
    return own.empty() ? name : own;
}

const std::vector<UserNation>& UserNation::nations() {
    if (loadedNations->empty()) throw std::logic_error("Nations are not yet loaded.");
    return *loadedNations;
}

const UserNation* UserNation::GetNation(std::string_view id) {
    if (id.empty()) return nullptr;
    const UserNation* nation = Find(nations(), id);
    if (!nation) Engine::Log::Error("Unknown nation id=" + std::string(id));
    return nation;
}

const UserRegion* UserNation::GetRegion(std::string_view regionId) const {
    if (regionId.empty()) return nullptr;
    const UserRegion* region = Find(regions, regionId);
    if (!region) Engine::Log::Error("Unknown region=" + std::string(regionId) + " in nation=" + id);
    return region;
}

}  // namespace ZarvoNet::Qrux
