#pragma once

#include "server/Database.h"

namespace BackEnd {

/// The times of players on one board, fastest first, and of equal ones the one that was there first. Beside
/// them is kept how many lie in each stretch of time, so that a place among a million is found as quickly as
/// one among ten.
class Board {
public:
    struct Row {
        double time = 0;  ///< in seconds
        std::string userId;

        ENGINE_DESCRIBE(Row, (), time, userId)
    };

    struct Place {
        int64_t rank = 0;  ///< from 1; 0 without a time on the board
        int64_t players = 0;
    };

    /// Use it no longer than its arguments.
    Board(Database& usedDatabase, std::string_view boardId) : database(&usedDatabase), id(boardId) {}
    /// The boards of a level, also those for its nations and regions.
    static std::vector<std::string> ListOfLevel(Database& database, std::string_view levelId);

    std::optional<double> FindTime(std::string_view userId) const;
    /// Stores a player's time, in the place of the one that he had. The key is that of his recorded run.
    void SetTime(std::string_view userId, double time, const std::optional<std::string>& blobKey);
    void RemoveTime(std::string_view userId);
    /// Stores the sum of a player's times on other boards. He has none before he has a time on each of them.
    void SetSum(std::string_view userId, const std::vector<std::string>& boardIds);
    void Clear();
    /// Counts the times of all boards, of which nobody has kept count so far.
    static void CountAll(Database& database);

    Place FindPlace(std::string_view userId) const;
    /// The same for events, where those who are level share a place and move nobody down: 1, 1, 1, 2.
    Place FindSharedPlace(std::string_view userId) const;

    std::vector<Row> ListTop(int count) const;
    /// Lists a row of the board and those around it. Near an end of the board more are taken from the other
    /// side.
    std::vector<Row> ListAround(const Row& row, int count) const;

private:
    void ChangeCounts(double time, int change);
    /// Where a row stands among equal times; before them all if it is none of the board.
    int64_t FindTurn(const Row& row) const;

    Database* database;
    std::string_view id;
};

}  // namespace BackEnd
