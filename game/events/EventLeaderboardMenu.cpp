/*
 * Shows the leaderboard of one track or of a whole event, with a tab each for the world, the
 * nation and the region as far as the profile has them. InitTrack or InitOverall chooses the
 * board, and DownloadRanks fetches the player's ranks. Until these have arrived, Show only
 * remembers the tab. From a track's board the player can also start a race against someone on the
 * list.
 */
#include "game/events/EventLeaderboardMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/BoardId.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Profile.h"
#include "game/events/EventMode.h"
#include "game/events/EventPrizesMenu.h"
#include "game/events/EventSession.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/MenuTransition.h"
#include "game/services/Analytics.h"

using namespace Engine;
using ZarvoNet::API::Qrux::GetLeaderboardRank;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(EventLeaderboardMenu)

void EventLeaderboardMenu::InitTrack(std::shared_ptr<RaceEvent> event, size_t trackIndex,
                                     LevelManager::Meta level) {
    // The name has to be read before the level is moved away.
    trackName->text = level->name;
    levelMeta = std::move(level);
    raceEvent = std::move(event);
    Init({raceEvent, trackIndex});
}

void EventLeaderboardMenu::InitOverall(std::shared_ptr<RaceEvent> event) {
    trackName->text = Localisation::Text("Menus/Events/Overall");
    raceEvent = std::move(event);
    // Without a track index the board is the overall one.
    Init({raceEvent, {}});
}

void EventLeaderboardMenu::Init(EventLeaderboardScroller::Board shownBoard) {
    board = std::move(shownBoard);
    const Profile& profile = UserDataManager::Get<Profile>().data;
    // Remembered so that OnFrame notices when the player changes them.
    nationKey = profile.nationKey;
    regionKey = profile.regionKey;
    // Without a nation only the world remains, even if a region is set. With a nation but no
    // region there are two tabs.
    const size_t count = !profile.nation() ? 1 : !profile.region() ? 2 : 3;
    // Has to come before the resize, which drops the surplus tabs from the list and would leave
    // them visible.
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->object().SetActive(i < count);
    tabs.resize(count);
    for (EventLeaderboardTab* tab : tabs) tab->Init();
    tabColumn->SetHeight(tabs.front()->object().Find<Rectangle>()->size().y * static_cast<float>(count));
    // The prizes are offered only on the board whose ranks decide them.
    prizesRoot->SetActive(raceEvent->hasPrizes() && raceEvent->GetPrizesBoardId() == board.id());
}

void EventLeaderboardMenu::DownloadRanks() {
    scroller->list->ShowLoading();
    GetLeaderboardRank::SendRequest(*this, {.boardIds = ZarvoNet::Qrux::BoardId::GetAllBoardIds(board.id())})
        .Done(*this,
              [this](const GetLeaderboardRank::Response& answer) {
                  const auto ranks = EventRanks::Read(answer.ranks);
                  // In the order of the tabs. The loop stops at the tabs there are, so a missing
                  // nation or region is skipped.
                  const std::array places{ranks.global, ranks.national, ranks.regional};
                  for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetRank(places[i]);
                  // Has to be set before Show below, which otherwise returns early.
                  didDownloadRanks = true;
                  if (board.isOverall())
                      Analytics::EventOverallLeaderboard(*raceEvent, ranks.forAnalytics());
                  else
                      Analytics::EventTrackLeaderboard(*raceEvent, static_cast<int>(*board.trackIndex),
                                                       ranks.forAnalytics());
                  // The tab may have been changed while the ranks were loading.
                  Show(selectedTab, false);
              })
        .Fail(*this, [this](const Failure& failure) {
            // The flag stays false, so OnClickRetry asks for the ranks again.
            scroller->list->ShowError(ErrorUtil::GetUserMessage(failure));
        });
}

void EventLeaderboardMenu::Show(size_t tab, bool shouldShowTop) {
    selectedTab = tab;
    if (!didDownloadRanks) return;
    const bool hasRank = tabs[tab]->rank().hasRank();
    showTopPlayersButton->SetActive(hasRank && !shouldShowTop);
    showYourPositionButton->SetActive(hasRank && shouldShowTop);
    // Without a rank there is no own position to show: the list starts at the top and both buttons
    // are hidden. With one, the button for the other view shows.
    scroller->Refresh(board, shouldShowTop || !hasRank, *tabs[tab]);
}

void EventLeaderboardMenu::OnFrame() {
    const Profile& profile = UserDataManager::Get<Profile>().data;
    // A change during a transition is not lost: the stored keys stay old, and a later frame finds
    // the difference.
    if ((profile.nationKey == nationKey && profile.regionKey == regionKey) ||
        MenuTransition::isTransitioning())
        return;
    // Stored before closing, so that the next frame does not close the menu again.
    nationKey = profile.nationKey;
    regionKey = profile.regionKey;
    Close();
}

void EventLeaderboardMenu::OnClickTab(int tab) {
    Show(static_cast<size_t>(tab), false);
}

void EventLeaderboardMenu::OnClickRetry() {
    // With the ranks already there, only the list has to be loaded again.
    didDownloadRanks ? Show(selectedTab, false) : DownloadRanks();
}

void EventLeaderboardMenu::OnClickPrizes() {
    EventPrizesMenu::Open()->Init(raceEvent);
}

// Needs the board of a track, as it reads the track index. The end of the event is checked first,
// so its message wins over the one about used sessions.
void EventLeaderboardMenu::OnClickVS(const std::string& userId) {
    if (!raceEvent->IsActive(Utils::TimeUtil::serverTime())) {
        AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Events/EndedTitle", "Menus/Events/Ended");
        return;
    }
    if (EventSession::Count(*raceEvent, *board.trackIndex) == 0) {
        AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Events/NoSessionsTitle", "Menus/Events/SessionsUsed");
        return;
    }
    // Init may have left fewer than three tabs; the race then gets an empty rank for the others.
    const auto rankOf = [this](size_t tab) { return tab < tabs.size() ? tabs[tab]->rank() : BoardRank(); };
    EventMode::StartRace({raceEvent,
                          *board.trackIndex,
                          levelMeta,
                          scroller->yourBestTime(),
                          {rankOf(0), rankOf(1), rankOf(2)},
                          userId});
}
