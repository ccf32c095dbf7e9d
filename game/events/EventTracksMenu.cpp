/*
 * Load sends for the levels, the entry and the places side by side. The tracks show once levels
 * and entry have both arrived, in either order; places are filled in when they come. While the
 * menu is open, OnFrame enters again when free sessions are due and asks for new places when the
 * player's nation or region changes. Init has to come before Load, as these steps read raceEvent.
 */
#include "game/events/EventTracksMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/BoardId.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Events.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Profile.h"
#include "game/events/EventLeaderboardMenu.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/Analytics.h"

using namespace Engine;
using Utils::TimeUtil::serverTime;
using ZarvoNet::API::Qrux::GetLeaderboardRank;
using ZarvoNet::API::Qrux::Events::EnterRaceEvent;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(EventTracksMenu)

void EventTracksMenu::OnCreate() {
    Menu::OnCreate();
    allowChildMenus = true;
}

void EventTracksMenu::Init(std::shared_ptr<RaceEvent> event) {
    raceEvent = std::move(event);
    overallButton->SetActive(raceEvent->tracks.size() > 1);
    Analytics::EventTracksMenu(*raceEvent);
}

// Also when the player comes back from a race: his times, places and sessions are others then.
void EventTracksMenu::Load() {
    ShowOnly(loadingScreen);
    DownloadTracks();
    // An entry that is still under way is enough: its answer calls TryShowTracks as well.
    if (!isEntering) EnterEvent();
    DownloadRanks();
}

void EventTracksMenu::DownloadTracks() {
    // While this is empty, TryShowTracks cannot leave the loading screen and ShowRanks has no
    // cards to fill.
    tracks.clear();
    // The entry still goes out after this, but its answer does not hide the message, as
    // TryShowTracks needs tracks.
    if (raceEvent->tracks.empty()) return ShowError(Localisation::Text("Menus/Events/NoTracks"));
    LevelManager::LoadLevelMetas(*this, raceEvent->tracks)
        .Done(*this,
              [this](const LevelManager::Metas& metas) {
                  // Cleared again, because another load may have filled it since the request, and
                  // the cards would be listed twice.
                  tracks.clear();
                  for (size_t i = 0; i < raceEvent->tracks.size(); ++i) {
                      const auto meta = metas.find(raceEvent->tracks[i]);
                      // Those that are there stay, and with them the choice of keys.
                      SceneObject& card = i < cards->children().size() ? *cards->children()[i]
                                                                       : trackTemplate->Instantiate(cards);
                      tracks.emplace_back(card.Find<EventTrackCard>());
                      // A level that the answer lacks still gets its card, which then shows the
                      // error. So index i stays the track's index for the places too.
                      tracks.back()->Init(raceEvent, i, meta == metas.end() ? nullptr : meta->second);
                  }
                  // The places may have come before the cards; then this is where they are shown.
                  ShowRanks();
                  TryShowTracks();
              })
        .Fail(*this, [this](const Failure& failure) { ShowError(ErrorUtil::GetUserMessage(failure)); });
}

void EventTracksMenu::EnterEvent() {
    // Taken before the request, so that sessions that fall due while it runs are not missed.
    const DateTime now = serverTime();
    isEntering = true;
    EnterRaceEvent::SendRequest(*this, {.eventId = raceEvent->id})
        .Done(*this,
              [this, now](const EnterRaceEvent::Response& answer) {
                  lastEntry = now;
                  hasEntered = true;
                  // The cards share this event, so their race buttons count the new sessions in
                  // their next frame.
                  raceEvent->userStats = answer.userStats;
                  TryShowTracks();
              })
        .Fail(*this,
              [this](const Failure& failure) {
                  constexpr double pause = 5;  // seconds
                  // Without this pause OnFrame would send the entry again as soon as it has
                  // failed, for as long as sessions are due.
                  nextEntryAfter = serverTime() + TimeSpan::Seconds(pause);
                  // When a later entry fails, the tracks stay in sight with the sessions known so
                  // far.
                  if (!hasEntered) ShowError(ErrorUtil::GetUserMessage(failure));
              })
        .Finally(*this, [this] { isEntering = false; });
}

void EventTracksMenu::TryShowTracks() {
    if (tracks.empty() || !hasEntered) return;
    ShowOnly(trackScreen);
}

void EventTracksMenu::OnFrame() {
    const DateTime now = serverTime();
    // Both sides count from lastEntry: if free sessions were 30 minutes away then, the next entry
    // is due once more than 30 minutes have passed.
    const bool areSessionsDue = hasEntered && now - lastEntry > raceEvent->TimeUntilFreeSessions(lastEntry);
    if (areSessionsDue && !isEntering && now > nextEntryAfter && raceEvent->IsActive(now)) EnterEvent();

    const Profile& profile = UserDataManager::Get<Profile>().data;
    // DownloadRanks stores the new keys at once, so one change leads to one download and not to
    // one each frame.
    if (tracks.empty() || (profile.nationKey == nationKey && profile.regionKey == regionKey)) return;
    for (EventTrackCard* track : tracks) track->UpdateNationAndRegion();
    DownloadRanks();
}

void EventTracksMenu::DownloadRanks() {
    const Profile& profile = UserDataManager::Get<Profile>().data;
    nationKey = profile.nationKey;
    regionKey = profile.regionKey;
    // Levels that arrive before the answer must not get the places of the former nation or region.
    ranks.clear();
    GetLeaderboardRank::Request request;
    for (const std::string& board : raceEvent->GetAllTrackBoardIds())
        for (std::string& id : ZarvoNet::Qrux::BoardId::GetAllBoardIds(board))
            request.boardIds.push_back(std::move(id));
    // 4 tracks with 3 boards each make 12 ids and 3 per track, so those of track 2 begin at index
    // 6. This holds only if each track has equally many boards. The 1 avoids a division by zero
    // without tracks.
    const size_t perTrack = request.boardIds.size() / std::max<size_t>(raceEvent->tracks.size(), 1);
    GetLeaderboardRank::SendRequest(*this, rankRequest, request)
        .Done(*this, [this, perTrack](const GetLeaderboardRank::Response& answer) {
            // Set together with the list, as ShowRanks needs both from the same answer.
            boardsPerTrack = perTrack;
            ranks = answer.ranks;
            ShowRanks();
        });
}

void EventTracksMenu::ShowRanks() {
    if (ranks.empty()) return;
    for (size_t i = 0; i < tracks.size(); ++i)
        tracks[i]->ShowRanks(EventRanks::Read(ranks, i, boardsPerTrack));
}

void EventTracksMenu::OnClickOverallLeaderboard() {
    EventLeaderboardMenu::Open()->InitOverall(raceEvent);
}

void EventTracksMenu::ShowError(const std::string& message) {
    errorLabel->text = message;
    ShowOnly(errorScreen);
}

void EventTracksMenu::ShowOnly(const SceneObject* screen) {
    for (SceneObject* each : {loadingScreen.get(), trackScreen.get(), errorScreen.get()})
        each->SetActive(each == screen);
}
