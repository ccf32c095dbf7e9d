/*
 * Builds the tables on which the server works and brings those of older databases up to date. One
 * script describes the newest layout, and a row of steps turns an older layout into the one after
 * it. How many steps a database has behind it is kept in the database itself, as SQLite's
 * user_version. MakeTables reads that number, runs the steps that are left, lets the script add
 * what is lacking and then makes the temporary tables, all in one transaction. Triggers in the
 * script keep the counts of ratings and delete blobs when their holders go.
 */
#include "server/Schema.h"

#include "server/Board.h"

#include <iterator>
#include <span>

namespace BackEnd {
namespace {

// IF NOT EXISTS looks only at the name: a table, index or trigger that is there already keeps its
// old form, so a change to one here also needs a step that alters or drops it. The counts in
// levelRatings follow inserted and deleted ratings, not updated ones: a like and a dislike make 1
// like of 2 votes, and deleting the like leaves 0 of 1. A score's blob goes only when no other
// score has its key. Where the old key is NULL, the comparison matches no blob and nothing is
// deleted.
constexpr const char* tables = R"(
    CREATE TABLE IF NOT EXISTS users (
        id TEXT PRIMARY KEY,
        username TEXT UNIQUE COLLATE NOCASE,        -- none until the player has chosen one
        authentication INTEGER NOT NULL DEFAULT 0,  -- 1 makes a moderator
        avatarKey TEXT                              -- of a blob
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS passwords (
        userId TEXT NOT NULL,
        hash BLOB NOT NULL,
        PRIMARY KEY (userId, hash)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS identities (
        service TEXT NOT NULL,
        id TEXT NOT NULL,
        userId TEXT NOT NULL,
        PRIMARY KEY (service, id)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE IF NOT EXISTS fields (
        userId TEXT NOT NULL,
        id TEXT NOT NULL,            -- record, "+" and field
        isPublic INTEGER NOT NULL,
        timestamp INTEGER NOT NULL,  -- when the player changed it, by the clock of his device
        arrival INTEGER NOT NULL,
        value TEXT NOT NULL,         -- JSON
        PRIMARY KEY (userId, id)
    ) STRICT;
    CREATE TABLE IF NOT EXISTS wallets (
        userId TEXT PRIMARY KEY,
        modified INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS counters (
        userId TEXT NOT NULL,
        isItem INTEGER NOT NULL,  -- else a currency
        id TEXT NOT NULL,
        earned INTEGER NOT NULL,
        spent INTEGER NOT NULL,
        bought INTEGER NOT NULL,
        PRIMARY KEY (userId, isItem, id)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS deeds (  -- that the counters hold
        userId TEXT NOT NULL,
        name TEXT NOT NULL,
        number INTEGER NOT NULL,  -- the latest of this name
        PRIMARY KEY (userId, name)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE IF NOT EXISTS feed (
        id INTEGER PRIMARY KEY,
        channel TEXT NOT NULL,
        posted INTEGER NOT NULL,
        message TEXT NOT NULL
    ) STRICT;
    CREATE INDEX IF NOT EXISTS feedByTime ON feed (posted);

    CREATE TABLE IF NOT EXISTS drafts (
        id TEXT PRIMARY KEY,
        userId TEXT NOT NULL,
        name TEXT NOT NULL,
        created INTEGER NOT NULL,
        modified INTEGER NOT NULL,
        environment TEXT NOT NULL,
        targetBikeTier INTEGER NOT NULL,
        file BLOB NOT NULL,
        edited INTEGER NOT NULL DEFAULT 0,  -- by the player, who may have sent it later
        versions TEXT NOT NULL DEFAULT '[]'  -- JSON, see DraftVersions
    ) STRICT;
    CREATE INDEX IF NOT EXISTS draftsOfUser ON drafts (userId, created);
    CREATE TABLE IF NOT EXISTS draftCopies (  -- which device sent a draft last
        draftId TEXT PRIMARY KEY,
        copyId TEXT NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TRIGGER IF NOT EXISTS draftDeleted AFTER DELETE ON drafts
        BEGIN DELETE FROM draftCopies WHERE draftId = old.id; END;
    CREATE TABLE IF NOT EXISTS levels (
        id TEXT PRIMARY KEY,
        name TEXT NOT NULL COLLATE NOCASE,
        creatorId TEXT NOT NULL,  -- empty for a level that comes with the game, as is its file
        uploaded INTEGER NOT NULL,
        laps INTEGER NOT NULL,
        targetBikeTier INTEGER NOT NULL,
        environment TEXT NOT NULL,
        environmentVariation TEXT NOT NULL,
        attempts INTEGER NOT NULL DEFAULT 0,  -- by all players
        file BLOB NOT NULL
    ) STRICT;
    CREATE INDEX IF NOT EXISTS levelsOfUser ON levels (creatorId);
    CREATE INDEX IF NOT EXISTS levelsByTime ON levels (uploaded);
    CREATE INDEX IF NOT EXISTS levelsByName ON levels (name);
    CREATE TABLE IF NOT EXISTS levelPlayers (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        progress INTEGER NOT NULL DEFAULT 0,
        attempts INTEGER NOT NULL DEFAULT 0,
        isFavorite INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (levelId, userId)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS attemptCounters (  -- of the player's devices
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        name TEXT NOT NULL,
        attempts INTEGER NOT NULL,
        PRIMARY KEY (levelId, userId, name)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS favoritesOfUser ON levelPlayers (userId, levelId) WHERE isFavorite;
    CREATE TABLE IF NOT EXISTS ratings (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        isLiked INTEGER NOT NULL,
        PRIMARY KEY (userId, levelId)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ratingsOfLevel ON ratings (levelId);
    CREATE TABLE IF NOT EXISTS levelRatings (  -- how many there are
        levelId TEXT PRIMARY KEY,
        likes INTEGER NOT NULL,
        votes INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TRIGGER IF NOT EXISTS ratingAdded AFTER INSERT ON ratings
        BEGIN INSERT INTO levelRatings (levelId, likes, votes) VALUES (new.levelId, new.isLiked, 1)
            ON CONFLICT DO UPDATE SET likes = likes + excluded.likes, votes = votes + 1; END;
    CREATE TRIGGER IF NOT EXISTS ratingDeleted AFTER DELETE ON ratings
        BEGIN UPDATE levelRatings SET likes = likes - old.isLiked, votes = votes - 1
            WHERE levelId = old.levelId; END;
    CREATE TABLE IF NOT EXISTS packs (
        packId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        position INTEGER NOT NULL,
        PRIMARY KEY (levelId, packId)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS packsInOrder ON packs (packId, position);

    CREATE TABLE IF NOT EXISTS scores (
        boardId TEXT NOT NULL,
        userId TEXT NOT NULL,
        time REAL NOT NULL,  -- in seconds
        blobKey TEXT,        -- the recorded run; none for the sum of several
        turn INTEGER NOT NULL DEFAULT 0,  -- among equal times: whoever was there first stands above
        PRIMARY KEY (userId, boardId)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS scoresInOrder ON scores (boardId, time, turn, userId);
    CREATE INDEX IF NOT EXISTS scoresOfBlob ON scores (blobKey);

    -- How many times the boards have, see Board.cpp.
    CREATE TABLE IF NOT EXISTS boards (
        id TEXT PRIMARY KEY,
        number INTEGER NOT NULL UNIQUE,
        seconds BLOB NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS boardSeconds (
        id INTEGER PRIMARY KEY,  -- the board's number and the second
        stretches BLOB NOT NULL
    ) STRICT;

    CREATE TABLE IF NOT EXISTS eventPlayers (
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        lastEarned INTEGER NOT NULL,
        earned INTEGER NOT NULL,  -- sessions on each track
        PRIMARY KEY (userId, eventId)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS eventRaces (
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        track INTEGER NOT NULL,
        used INTEGER NOT NULL,
        PRIMARY KEY (userId, eventId, track)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE IF NOT EXISTS eventSessions (  -- that have been used
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        track INTEGER NOT NULL,
        name TEXT NOT NULL,
        PRIMARY KEY (userId, eventId, track, name)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE IF NOT EXISTS versusPlayers (
        userId TEXT PRIMARY KEY,
        trophies INTEGER NOT NULL,
        matches INTEGER NOT NULL,
        pace REAL NOT NULL DEFAULT 0  -- see Leagues.h
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS searches (  -- of players for an opponent
        userId TEXT PRIMARY KEY,
        began INTEGER NOT NULL,
        lastSeen INTEGER NOT NULL,
        trophies INTEGER NOT NULL,
        client TEXT NOT NULL,  -- the address that it comes from
        opponentId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        isReady INTEGER NOT NULL DEFAULT 0  -- to start against the opponent
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS challenges (  -- the sides of versus matches
        id TEXT PRIMARY KEY,
        userId TEXT NOT NULL,
        opponentId TEXT NOT NULL,  -- of the other side
        botId INTEGER NOT NULL,
        created INTEGER NOT NULL,
        blobKey TEXT NOT NULL,
        record TEXT NOT NULL       -- JSON
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS challengesOfUser ON challenges (userId, created);
    CREATE INDEX IF NOT EXISTS challengesByTime ON challenges (created);
    CREATE TABLE IF NOT EXISTS bots (
        id INTEGER PRIMARY KEY,
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        strength INTEGER NOT NULL,  -- 1 for the fastest on a track, 0 for the next, and so on
        trophies INTEGER NOT NULL,
        record TEXT NOT NULL,  -- JSON
        UNIQUE (levelId, strength)
    ) STRICT;
    CREATE TABLE IF NOT EXISTS ladderRuns (
        id TEXT PRIMARY KEY,
        levelId TEXT NOT NULL,
        userId TEXT NOT NULL,
        tier INTEGER NOT NULL,
        bikeLevel INTEGER NOT NULL,
        skill INTEGER NOT NULL,
        settings TEXT NOT NULL,
        time REAL NOT NULL,
        blobKey TEXT NOT NULL,
        UNIQUE (levelId, userId)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS tournamentPlayers (
        userId TEXT PRIMARY KEY,
        rating INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS tournamentQueue (
        userId TEXT PRIMARY KEY,
        tournamentId TEXT NOT NULL,
        since INTEGER NOT NULL,
        lastSeen INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS tournamentResults (
        gameId TEXT NOT NULL,
        userId TEXT NOT NULL,
        began INTEGER NOT NULL,
        levelId TEXT NOT NULL,
        rating INTEGER NOT NULL,            -- before the game
        change INTEGER NOT NULL DEFAULT 0,  -- by it
        hasReported INTEGER NOT NULL DEFAULT 0,
        time REAL,
        distance REAL,
        PRIMARY KEY (gameId, userId)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS tournamentResultsOfUser ON tournamentResults (userId, began);

    CREATE TABLE IF NOT EXISTS riders (state TEXT NOT NULL) STRICT;  -- see Riders.cpp
    CREATE TABLE IF NOT EXISTS riddenShapes (  -- those of the game's levels for which its times hold
        levelId TEXT PRIMARY KEY,
        state TEXT NOT NULL
    ) STRICT, WITHOUT ROWID;

    -- Files that a score, a match or a player holds; they go with the last holder.
    CREATE TABLE IF NOT EXISTS blobs (
        key TEXT PRIMARY KEY,
        data BLOB NOT NULL,
        userId TEXT,  -- who sent it
        size INTEGER  -- as it is stored
    ) STRICT;
    CREATE INDEX IF NOT EXISTS blobsOfUser ON blobs (userId, size);
    CREATE TRIGGER IF NOT EXISTS scoreDeleted AFTER DELETE ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
    CREATE TRIGGER IF NOT EXISTS scoreReplaced AFTER UPDATE OF blobKey ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
    CREATE TRIGGER IF NOT EXISTS challengeDeleted AFTER DELETE ON challenges
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
    CREATE TRIGGER IF NOT EXISTS challengeRunReplaced AFTER UPDATE OF blobKey ON challenges
        WHEN old.blobKey <> new.blobKey
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
    CREATE TRIGGER IF NOT EXISTS ladderRunDeleted AFTER DELETE ON ladderRuns
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
    CREATE TRIGGER IF NOT EXISTS avatarReplaced AFTER UPDATE OF avatarKey ON users
        WHEN old.avatarKey IS NOT new.avatarKey
        BEGIN DELETE FROM blobs WHERE key = old.avatarKey; END;
)";

// What only holds until the server ends.
constexpr const char* tablesOfThisRun = R"(
    CREATE TEMP TABLE serverRun AS SELECT lower(hex(randomblob(16))) AS name;
    CREATE TEMP TABLE counted (  -- what deeds have added to the counters since the server was started
        userId TEXT NOT NULL,
        isItem INTEGER NOT NULL,
        id TEXT NOT NULL,
        deed TEXT NOT NULL,  -- empty for all those that do not happen only once
        earned INTEGER NOT NULL,
        spent INTEGER NOT NULL,
        bought INTEGER NOT NULL,
        PRIMARY KEY (userId, isItem, id, deed)
    ) STRICT, WITHOUT ROWID;
    CREATE TEMP TABLE idleRacers (  -- who are in a versus match and have sent no run of it
        challengeId TEXT PRIMARY KEY,
        client TEXT NOT NULL  -- the address from which they searched
    ) STRICT, WITHOUT ROWID;
)";

// Each leads from the version of its place to the next one. It is written for the tables of that version and
// stays as it is when they change again. Tables that a database lacks come afterwards by themselves, as do
// indexes and triggers; so one that came without a step may be missing here, and who changes it makes it
// first.
constexpr const char* steps[] = {
    // Two tracks may have one name now, and the sizes of files count.
    R"(
        CREATE TABLE newLevels (
            id TEXT PRIMARY KEY,
            name TEXT NOT NULL COLLATE NOCASE,
            creatorId TEXT NOT NULL,
            uploaded INTEGER NOT NULL,
            laps INTEGER NOT NULL,
            targetBikeTier INTEGER NOT NULL,
            environment TEXT NOT NULL,
            environmentVariation TEXT NOT NULL,
            attempts INTEGER NOT NULL DEFAULT 0,
            file BLOB NOT NULL
        ) STRICT;
        INSERT INTO newLevels SELECT * FROM levels;
        DROP TABLE levels;
        ALTER TABLE newLevels RENAME TO levels;
        ALTER TABLE blobs ADD COLUMN userId TEXT;
        ALTER TABLE blobs ADD COLUMN size INTEGER;
        UPDATE blobs SET size = length(data),
            userId = (SELECT userId FROM scores WHERE blobKey = key LIMIT 1);
    )",
    // The scores of a player lie together, and those of a board are counted otherwise.
    R"(
        DROP TABLE IF EXISTS scoreCounts;
        CREATE TABLE newScores (
            boardId TEXT NOT NULL,
            userId TEXT NOT NULL,
            time REAL NOT NULL,
            blobKey TEXT,
            PRIMARY KEY (userId, boardId)
        ) STRICT, WITHOUT ROWID;
        INSERT INTO newScores SELECT * FROM scores ORDER BY userId, boardId;
        DROP TABLE scores;
        ALTER TABLE newScores RENAME TO scores;
    )",
    // Versus, events and attempts keep more of what players do, and there are new riders. Overall times used
    // to stand for some of an event's tracks, too, and the game's own riders led with them.
    R"(
        DROP TABLE IF EXISTS riders;
        CREATE TABLE IF NOT EXISTS bots (
            id INTEGER PRIMARY KEY,
            userId TEXT NOT NULL,
            levelId TEXT NOT NULL,
            isHard INTEGER NOT NULL,
            trophies INTEGER NOT NULL,
            record TEXT NOT NULL,
            UNIQUE (levelId, isHard)
        ) STRICT;
        ALTER TABLE bots RENAME COLUMN isHard TO strength;
        CREATE TABLE IF NOT EXISTS versusPlayers (
            userId TEXT PRIMARY KEY,
            trophies INTEGER NOT NULL,
            matches INTEGER NOT NULL,
            hasWonLast INTEGER NOT NULL
        ) STRICT, WITHOUT ROWID;
        ALTER TABLE versusPlayers DROP COLUMN hasWonLast;
        ALTER TABLE versusPlayers ADD COLUMN pace REAL NOT NULL DEFAULT 0;
        CREATE TABLE IF NOT EXISTS eventRaces (
            userId TEXT NOT NULL,
            eventId INTEGER NOT NULL,
            track INTEGER NOT NULL,
            used INTEGER NOT NULL,
            PRIMARY KEY (userId, eventId, track)
        ) STRICT, WITHOUT ROWID;
        ALTER TABLE eventRaces ADD COLUMN began INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE levelPlayers ADD COLUMN countedUntil INTEGER NOT NULL DEFAULT 0;

        CREATE TEMP TABLE eventTracks AS
            SELECT DISTINCT substr(boardId, 1, instr(boardId, '|')) AS event, boardId FROM scores
            WHERE boardId GLOB 'event*|*' AND boardId NOT GLOB '*|*|*' AND boardId NOT GLOB '*|overall';
        CREATE TEMP TABLE sums AS
            SELECT overall.boardId, overall.userId, sum(track.time) AS time, count(*) > count(track.time) AS isPart
            FROM scores AS overall JOIN eventTracks ON overall.boardId GLOB event || 'overall*'
            LEFT JOIN scores AS track ON track.userId = overall.userId AND track.boardId = eventTracks.boardId
            GROUP BY overall.boardId, overall.userId;
        UPDATE scores SET time = sums.time FROM sums
            WHERE scores.boardId = sums.boardId AND scores.userId = sums.userId AND NOT isPart;
        DELETE FROM scores WHERE (boardId, userId) IN (SELECT boardId, userId FROM sums WHERE isPart);
        DROP TABLE eventTracks;
        DROP TABLE sums;
        DROP TABLE IF EXISTS boards;
        DROP TABLE IF EXISTS boardSeconds;
    )",
    // Each session is kept, not only the last one on a track.
    "DROP TABLE IF EXISTS eventSessions",
    // Among equal times the one that was there first stands above.
    R"(
        ALTER TABLE scores ADD COLUMN turn INTEGER NOT NULL DEFAULT 0;
        DROP INDEX IF EXISTS scoresInOrder;
    )",
    // Searches know where they come from, and who is ready to start.
    "DROP TABLE IF EXISTS searches",
    // Drafts know their versions, and when they were edited.
    R"(
        ALTER TABLE drafts ADD COLUMN edited INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE drafts ADD COLUMN versions TEXT NOT NULL DEFAULT '[]';
        UPDATE drafts SET edited = modified;
    )",
    // Copies of rides are known. So all runs are looked at once more.
    "DROP TABLE IF EXISTS riddenShapes",
    // Rides have their place, however much they are like others and however short the time was for them.
    R"(
        DROP TABLE IF EXISTS rides;
        ALTER TABLE eventRaces DROP COLUMN began;
        ALTER TABLE levelPlayers DROP COLUMN countedUntil;
    )",
};

}  // namespace

// A new database gets its layout from the script alone, an old one from the steps and the script,
// so both ways must end at the same columns. Whoever changes a table therefore changes it in the
// script and adds a step at the end of the list. ALTER TABLE puts a new column last; turn in
// scores and pace in versusPlayers stand last in the script too, which keeps the order of columns
// equal for statements that copy with SELECT *.
void MakeTables(Database& database) {
    // The version is nothing but the number of steps, so adding one raises it by itself. With the
    // nine steps here the newest version is 9, and a tenth would make it 10. A step that is taken
    // out or put in before others would shift the places of those behind it, and databases that
    // already carry a number would then skip a step or run one twice.
    constexpr size_t newest = std::size(steps);
    // SQLite can take back changes to tables and to user_version like those to rows, so the whole
    // move to a newer layout counts or none of it does. A step that stayed half done could not be
    // run again: the first one adds the column userId to blobs, and adding it a second time is an
    // error. After a failure the next start thus finds the old tables with the old number.
    Database::Transaction transaction(database);
    // The number alone cannot tell a new file from a database older than the first step, since
    // user_version is 0 in both. The table levels decides: the first step already copies from it,
    // so even the oldest layout has it. This must be asked before the script runs, which would
    // create the table and make every database look old.
    const bool isNew = !database.Find<int>("SELECT 1 FROM sqlite_schema WHERE name = 'levels'");
    const size_t version = isNew ? newest : *database.Find<size_t>("PRAGMA user_version");
    // This must come before the steps, because subspan may not start behind the end of the list:
    // with nine steps, 9 is allowed and leaves an empty span, while 10 is not. Nothing has been
    // written yet, so the newer database stays as it was for the server that knows its layout.
    if (version > newest) throw Database::TooNew("A newer server has made this database");
    // From version 6 the seventh, eighth and ninth step run, in this order. Each relies on the
    // columns that the ones before it left: the second copies scores into a table of four columns,
    // which would fail if the fifth had already added turn. The third sums the tracks of an event
    // anew: who has times on two of its three tracks gives count(*) 3 and count(track.time) 2, so
    // his overall time is deleted, while one with all three gets their sum.
    for (const char* step : std::span(steps).subspan(version)) database.Execute(step);
    // It runs after the steps, since a missing table bots made here would already have strength,
    // and the third step could not rename isHard. It also brings back what went with a dropped
    // table, such as the indexes of levels and the triggers of scores, and makes scoresInOrder
    // with turn after the fifth step has dropped the old one. The table riders, dropped by the
    // third step, comes back empty, so Riders::Invite finds no state there and does its work
    // again.
    database.Execute(tables);
    // The third step drops the counts because it changes and deletes overall times, which they
    // would no longer fit. Only here do both the corrected scores and the empty table exist, so
    // asking earlier could fail or count old times. A database without a single board, such as a
    // new one, comes this way too, whatever its version.
    if (!database.Find<int>("SELECT 1 FROM boards"))
        Board::CountAll(database);  // a step may have cleared them
    if (isNew || version < newest) database.Run("PRAGMA user_version = " + std::to_string(newest));
    // Temporary tables belong to the connection that makes them and vanish with it, so other
    // connections to the same file do not see them. They are made without IF NOT EXISTS: a second
    // call of MakeTables on the same connection would fail here. The name in serverRun is drawn
    // once, as 32 hexadecimal digits from 16 random bytes, and stored as a row, so whoever reads
    // it later on this connection gets the same one.
    database.Execute(tablesOfThisRun);
    // This has to stay last: the steps, the number that says they are done and the tables of this
    // run become valid together. An exception from any line above leaves the function before it
    // gets here.
    transaction.Commit();
}

}  // namespace BackEnd
