/*
 * Downloads a page of an event's leaderboard, works the player's own time into it and fills the
 * rows of the list. Refresh stores what to show and has Download ask for a page; the answer goes
 * to ShowScores, which sorts it and settles the place of the first row, from which PlaceOf counts
 * on. The tab supplies the board id and the player's known rank, and gets a corrected rank back.
 * Refresh has to come first, as the other steps read the board and the tab it sets.
 */
#include "game/events/EventLeaderboardScroller.h"

#include "engine/data/Type.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/api/Highscores.h"
#include "game/events/EventLeaderboardScore.h"
#include "game/events/EventLeaderboardTab.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/boards/BoardRow.h"
#include "game/simulation/HighscoreManager.h"

#include <algorithm>
#include <limits>

using namespace Engine;
using namespace Utils::RaceTimeUtil;
using Utils::TimeUtil::serverTime;
using ZarvoNet::LeaderboardScore;
using ZarvoNet::API::Qrux::GetLeaderboard;

ENGINE_TYPE(EventLeaderboardScroller)

namespace {

bool IsMine(const LeaderboardScore& score) {
    return score.user.isMe();
}

}  // namespace

std::string EventLeaderboardScroller::Board::id() const {
    return trackIndex ? raceEvent->GetTrackBoardId(*trackIndex) : raceEvent->GetOverallBoardId();
}

void EventLeaderboardScroller::Refresh(Board newBoard, bool shouldShowTop, EventLeaderboardTab& newTab) {
    board = std::move(newBoard);
    showsTop = shouldShowTop;
    tab = newTab;
    isEventActive = board.raceEvent->IsActive(serverTime());
    list->ShowLoading();
    // A known place of 101 asks at once for the page around the player, one of 100 for the top
    // page.
    Download(!showsTop && tab->rank().rank > topSize);
}

void EventLeaderboardScroller::Download(bool isAroundMe) {
    constexpr int sizeAroundMe = 25;
    GetLeaderboard::SendRequest(*this, request,
                                {.boardId = tab->BoardOf(board.id()),
                                 .aroundMyTime = isAroundMe,
                                 .pageSize = isAroundMe ? sizeAroundMe : static_cast<int>(topSize)})
        .Done(*this,
              [this, isAroundMe](const GetLeaderboard::Response& answer) {
                  // So many may share the places before his that he comes behind them all.
                  const bool isMissing =
                      !showsTop && !isAroundMe && std::ranges::none_of(answer.highscores, IsMine);
                  // This cannot go round in circles: with isAroundMe set, isMissing is false, and
                  // the second page is shown whether he is on it or not.
                  isMissing ? Download(true) : ShowScores(answer.highscores, isAroundMe);
              })
        .Fail(*this, [this](const Failure& failure) { list->ShowError(ErrorUtil::GetUserMessage(failure)); });
}

// The runs of all boards of a track are kept under the id of everybody's. Of those that the server has, it
// tells the time: his own clock may differ by a hair, and he would no longer be level with others.
std::optional<float> EventLeaderboardScroller::FindLocalTime() const {
    const auto ids = board.isOverall() ? board.raceEvent->GetAllTrackBoardIds() : std::vector{board.id()};
    // One unsynced run among three tracks is enough to add up all three local times. If one of
    // them has no local run there is no sum at all, since a partial one would look too fast.
    if (std::ranges::none_of(ids, ZarvoNet::HighscoreManager::HasUnsyncedScore)) return {};
    float sum = 0;
    for (const std::string& id : ids) {
        const auto run = ZarvoNet::HighscoreManager::LoadLocalHighscore(id);
        if (!run.isResolved()) return {};
        sum += run.value().highscore.time;
    }
    return sum;
}

void EventLeaderboardScroller::ShowScores(std::vector<LeaderboardScore> page, bool isAroundMe) {
    constexpr float none = std::numeric_limits<float>::max();
    scores = std::move(page);
    float myTime = FindLocalTime().value_or(none);
    auto mine = std::ranges::find_if(scores, IsMine);
    // The faster time wins: 61.2 on the page and 60.9 from here give 60.9. If he is missing from a
    // page that is not empty, he is added unless the top was asked for; without a time he gets the
    // largest float, which sorts him last.
    if (mine != scores.end())
        myTime = mine->time = std::min(mine->time, myTime);
    else if (!showsTop && !scores.empty())
        scores.push_back(LeaderboardScore::CreateMe(myTime));
    if (IsValidOverall(myTime)) bestTime = myTime;
    std::ranges::stable_sort(scores, {}, &LeaderboardScore::time);

    // Sorting moves the elements, so the iterator from before may now point at somebody else.
    mine = std::ranges::find_if(scores, IsMine);
    const bool isListed = mine != scores.end();
    const auto index = static_cast<size_t>(isListed ? mine - scores.begin() : 0);
    BoardRank rank = tab->rank();
    firstRank = 1;
    // Shifts the page so that his row shows his known rank. With rank 240 and two faster players
    // above him, PlaceOf gives 3, firstRank becomes 238 and his row comes out at 240.
    if (isAroundMe && isListed) firstRank += std::max<int64_t>(rank.rank - PlaceOf(index), 0);
    if (isListed && rank.rank != PlaceOf(index)) {
        rank.rank = PlaceOf(index);
        tab->SetRank(rank);
    }
    const auto fill = [this](CellView& row, int i) { FillRow(row, static_cast<size_t>(i)); };
    list->Show(static_cast<int>(scores.size()), fill, showsTop ? 0 : static_cast<int>(index));
}

// Who is level shares a place, and the next one follows it.
int64_t EventLeaderboardScroller::PlaceOf(size_t row) const {
    int64_t place = firstRank;
    // The comparison adds 0 or 1: times of 50, 50 and 51 from place 1 on give 1, 1 and 2.
    for (size_t i = 1; i <= row; ++i) place += scores[i].time > scores[i - 1].time;
    return place;
}

void EventLeaderboardScroller::FillRow(CellView& row, size_t index) const {
    const LeaderboardScore& score = scores[index];
    static_cast<BoardRow&>(row).Show(
        PlaceOf(index), score.user,
        FormatOverallTime(score.time, defaultInvalidScoreText, defaultTimeFormat));
    row.object().Find<EventLeaderboardScore>()->Init(score.user, isEventActive, board.isOverall());
}

void EventLeaderboardScroller::OnFrame() {
    // Redraws when the event starts or ends while the list is open, so that the race buttons
    // follow. Before the first Refresh there is no event to ask.
    if (!board.raceEvent || board.raceEvent->IsActive(serverTime()) == isEventActive) return;
    isEventActive = !isEventActive;
    list->Refresh();
}
