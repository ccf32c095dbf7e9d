#pragma once

#include "game/backend/CancelableRequest.h"
#include "game/backend/LeaderboardScore.h"
#include "game/backend/RaceEvent.h"
#include "game/menus/boards/BoardList.h"

#include <optional>

class EventLeaderboardTab;

/// Fills a BoardList with the times of a race event: the first hundred, or those around a player who is not
/// among them. A better run that has not been uploaded yet counts already.
class EventLeaderboardScroller : public Engine::Component {
public:
    /// A track of an event by its place in the list; none for the sums of all of them.
    struct Board {
        std::shared_ptr<const RaceEvent> raceEvent;
        std::optional<size_t> trackIndex;

        std::string id() const;
        bool isOverall() const { return !trackIndex; }
    };

    Engine::Ref<BoardList> list;

    /// Shows the board as the tab has it, from its top or with the player on it. His place there may change.
    void Refresh(Board newBoard, bool shouldShowTop, EventLeaderboardTab& newTab);
    /// In seconds; none until a board has told it.
    const std::optional<float>& yourBestTime() const { return bestTime; }

    void OnFrame() override;

    ENGINE_DESCRIBE(EventLeaderboardScroller, (Engine::Component), list)

private:
    static constexpr int64_t topSize = 100;

    void Download(bool isAroundMe);
    std::optional<float> FindLocalTime() const;
    void ShowScores(std::vector<ZarvoNet::LeaderboardScore> page, bool isAroundMe);
    int64_t PlaceOf(size_t row) const;
    void FillRow(Engine::CellView& row, size_t index) const;

    Board board;
    bool showsTop = false;
    Engine::Ref<EventLeaderboardTab> tab;
    std::vector<ZarvoNet::LeaderboardScore> scores;  ///< the fastest first
    int64_t firstRank = 1;                           ///< of the first one
    std::optional<float> bestTime;
    bool isEventActive = false;
    Engine::Ref<CancelableRequest> request;
};
