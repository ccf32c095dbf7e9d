#pragma once

#include "game/backend/api/Tracks.h"
#include "game/levels/TrackName.h"
#include "server/Call.h"
#include "server/Storage.h"

/// The tracks that players have published, and the levels of the game, which are listed beside them.
namespace BackEnd::PublishedLevels {

using ZarvoNet::API::Qrux::GetPublishedLevels;
using ZarvoNet::API::Qrux::PublishedLevel;

/// None when there is no such track.
std::optional<PublishedLevel> Find(Call& call, const std::string& id);
void Add(Call& call, const std::vector<std::string>& ids, std::vector<PublishedLevel>& levels);
/// Lists a page of the players' tracks for which an SQL condition holds, where ?1 is a player.
void List(Call& call, std::string_view condition, const std::string& userId,
          const GetPublishedLevels::Request& request, GetPublishedLevels::Response& answer);
/// The pack of the tracks that moderators have chosen in a category.
std::string PackOf(const std::string& category);

/// Refuses what nobody can ride, and runs that nobody has ridden: others shall neither get such a track nor
/// such times to beat. Returns how many laps the track has.
int CheckFile(Storage& storage, const ZarvoNet::UploadRequest& request,
              const std::vector<ZarvoNet::ZNFile>& files);
void CheckTier(int targetBikeTier);
/// Refuses what a request tells of a track if it cannot be so.
void CheckDescription(const auto& request) {
    if (!TrackName::IsPossible(request.name))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "A track cannot have this name");
    Call::CheckText(request.environment, "The environment");
    if (request.environmentVariation.size() > 100)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The track cannot be like this");
    if constexpr (requires { request.targetBikeTier; }) CheckTier(request.targetBikeTier);
}

/// Forgets all times on a track and its runs.
void ClearBoards(Call& call, const std::string& id);
void Remove(Call& call, const std::string& id);
/// Removes all of the player who asks, but for those that packs hold.
void RemoveOwn(Call& call);

}  // namespace BackEnd::PublishedLevels
