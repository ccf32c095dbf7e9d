/*
 * Reads the career challenges from JSON and gives each an id and text keys made from its place
 * there, so moving a challenge changes them. GetTrack finds a track by the same numbers, counted
 * from 1.
 */
#include "game/missions/CareerChallenges.h"

#include "engine/data/Format.h"
#include "engine/data/Json.h"

CareerChallenges CareerChallenges::Parse(std::string_view json) {
    auto all = Engine::Json::Read<CareerChallenges>(json);
    for (size_t zone = 0; zone < all.zones.size(); ++zone)
        for (size_t track = 0; track < all.zones[zone].tracks.size(); ++track) {
            int number = 0;
            for (const auto& challenge : all.zones[zone].tracks[track].challenges) {
                // The third challenge of zone 2, track 5 becomes "2_5_3".
                challenge->id = Engine::Format("{0}_{1}_{2}", zone + 1, track + 1, ++number);
                challenge->nameLocalizationKey = "CareerChallenges/Name_" + challenge->id;
                challenge->descriptionLocalizationKey = "CareerChallenges/Description_" + challenge->id;
                challenge->Reset();
            }
        }
    return all;
}

const CareerChallenges::Track* CareerChallenges::GetTrack(int zoneNumber, int trackNumber) const {
    // Number 0 turns into -1 and wraps to a huge size_t, so the check against the size catches it
    // too.
    const auto zone = static_cast<size_t>(zoneNumber - 1), track = static_cast<size_t>(trackNumber - 1);
    if (zone >= zones.size() || track >= zones[zone].tracks.size()) return nullptr;
    return &zones[zone].tracks[track];
}
