#pragma once

#include "game/economy/records/Equipment.h"

#include <algorithm>
#include <string>
#include <vector>

/// How a race ended for everybody in it.
struct UserTrackResult {
    enum class PlayerType { Player, Replay };

    struct Player {
        PlayerType type;
        float time;  ///< seconds
        std::string username;
        ZarvoNet::Qrux::UserData::Equipment equipment;
    };

    std::vector<Player> players;

    /// The fastest first.
    void Sort() { std::ranges::sort(players, {}, &Player::time); }
};
