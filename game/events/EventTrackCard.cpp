/*
 * Fills a card from an event, the index of a track and its level, and passes these on to the race
 * or the leaderboard. Init comes first; places arrive later through ShowRanks and are wiped by
 * UpdateNationAndRegion. The race gets the best time and places that the card holds at the click.
 */
#include "game/events/EventTrackCard.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"
#include "game/events/EventLeaderboardMenu.h"
#include "game/events/EventMode.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/simulation/HighscoreManager.h"

#include <array>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(EventTrackCard)

namespace {

// Among few a share says little: the only one there and the last one both have 100%.
std::string Write(const BoardRank& rank) {
    // Place 3 of 50 gives "#3", but of 100 players or more it gives the percentage. Without a
    // place ToUIPercentString decides what is written.
    constexpr int64_t few = 100;
    return rank.hasRank() && rank.totalPlayers < few ? "#" + std::to_string(rank.rank)
                                                     : rank.ToUIPercentString();
}

}  // namespace

void EventTrackCard::Init(std::shared_ptr<RaceEvent> event, size_t track, LevelManager::Meta level) {
    raceEvent = std::move(event);
    trackIndex = track;
    levelMeta = std::move(level);
    raceScreen->SetActive(levelMeta != nullptr);
    errorScreen->SetActive(!levelMeta);
    if (!levelMeta) {
        errorLabel->text =
            Localisation::Text("Menus/Events/MissingTrack", {{"TRACK", raceEvent->tracks[trackIndex]}});
        // What follows reads levelMeta and must not run without it.
        return;
    }
    // Neighbours show different parts of their world.
    constexpr std::array<float, 3> places{0.8f, 0.35f, 0.6f};
    view->texture =
        LevelEnvironmentTypeMethods::LoadPicture(levelMeta->environment, levelMeta->environmentVariation);
    // The places repeat after three tracks: tracks 0 and 3 both get 0.8.
    view->focus.x = places[trackIndex % places.size()];

    title->text = levelMeta->name;
    raceButton->Init(raceEvent, trackIndex);
    const auto best = ZarvoNet::HighscoreManager::LoadLocalHighscore(raceEvent->GetTrackBoardId(trackIndex));
    // Only a score that is there at once is used, as nothing here waits for a later one.
    if (best.isResolved()) yourBestTime = best.value().highscore.time;
    timeLabel->text =
        Utils::RaceTimeUtil::FormatTime(yourBestTime, "--:--.---", Utils::RaceTimeUtil::defaultTimeFormat);
    // Leaves the places empty until ShowRanks, so a card that is used again does not show old
    // ones.
    UpdateNationAndRegion();
}

void EventTrackCard::UpdateNationAndRegion() {
    const Profile& profile = UserDataManager::Get<Profile>().data;
    flag->SetNation(profile.nationKey);
    regionalPercent->SetActive(profile.region() != nullptr);
    // OnClickRace hands these on, so a race begun before the new places arrive must not take along
    // those of the former nation or region.
    ranks = {};
    for (Text* label : {&*globalPercentLabel, &*nationalPercentLabel, &*regionalPercentLabel})
        label->text.clear();
}

void EventTrackCard::ShowRanks(const EventRanks& newRanks) {
    // Kept besides the labels, as OnClickRace needs the numbers.
    ranks = newRanks;
    globalPercentLabel->text = Write(ranks.global);
    nationalPercentLabel->text = Write(ranks.national);
    regionalPercentLabel->text = Write(ranks.regional);
}

void EventTrackCard::OnClickRace() {
    EventMode::StartRace({raceEvent, trackIndex, levelMeta, yourBestTime, ranks, {}});
}

void EventTrackCard::OnClickLeaderboard() {
    EventLeaderboardMenu::Open()->InitTrack(raceEvent, trackIndex, levelMeta);
}
