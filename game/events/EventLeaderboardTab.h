#pragma once

#include "game/backend/BoardRank.h"
#include "game/menus/boards/BoardTab.h"

namespace ZarvoNet {
class CountryFlag;
}

/// Whose times are on a board.
enum class EventLeaderboardType { Global, National, Regional };
BOOST_DESCRIBE_ENUM(EventLeaderboardType, Global, National, Regional)

/// The way to one of the boards of a race event, with the player's place there. It stands on a BoardTab.
class EventLeaderboardTab : public Engine::Component {
public:
    EventLeaderboardType type = EventLeaderboardType::Global;
    Engine::Ref<ZarvoNet::CountryFlag> flag;  ///< of a national one

    /// Shows the player's own nation or region, and no place yet.
    void Init();

    const BoardRank& rank() const { return shownRank; }
    void SetRank(const BoardRank& rank);
    /// The id of this board, by that of everybody's.
    std::string BoardOf(const std::string& globalId) const;

    ENGINE_DESCRIBE(EventLeaderboardTab, (Engine::Component), type, flag)

private:
    BoardRank shownRank;
};
