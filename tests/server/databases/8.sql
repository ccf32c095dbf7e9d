BEGIN TRANSACTION;
CREATE TABLE attemptCounters (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        name TEXT NOT NULL,
        attempts INTEGER NOT NULL,
        PRIMARY KEY (levelId, userId, name)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE blobs (
        key TEXT PRIMARY KEY,
        data BLOB NOT NULL,
        userId TEXT,
        size INTEGER
    ) STRICT;
INSERT INTO "blobs" VALUES('run',X'010203','bo',3);
INSERT INTO "blobs" VALUES('face',X'01','anna',1);
CREATE TABLE boardSeconds (
        id INTEGER PRIMARY KEY,
        stretches BLOB NOT NULL
    ) STRICT;
CREATE TABLE boards (
        id TEXT PRIMARY KEY,
        number INTEGER NOT NULL UNIQUE,
        seconds BLOB NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE bots (
        id INTEGER PRIMARY KEY,
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        strength INTEGER NOT NULL,
        trophies INTEGER NOT NULL,
        record TEXT NOT NULL,
        UNIQUE (levelId, strength)
    ) STRICT;
CREATE TABLE challenges (
        id TEXT PRIMARY KEY,
        userId TEXT NOT NULL,
        opponentId TEXT NOT NULL,
        botId INTEGER NOT NULL,
        created INTEGER NOT NULL,
        blobKey TEXT NOT NULL,
        record TEXT NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE counters (
        userId TEXT NOT NULL,
        isItem INTEGER NOT NULL,
        id TEXT NOT NULL,
        earned INTEGER NOT NULL,
        spent INTEGER NOT NULL,
        bought INTEGER NOT NULL,
        PRIMARY KEY (userId, isItem, id)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "counters" VALUES('anna',0,'soft',60,6,0);
CREATE TABLE deeds (
        userId TEXT NOT NULL,
        name TEXT NOT NULL,
        number INTEGER NOT NULL,
        PRIMARY KEY (userId, name)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE draftCopies (
        draftId TEXT PRIMARY KEY,
        copyId TEXT NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE drafts (
        id TEXT PRIMARY KEY,
        userId TEXT NOT NULL,
        name TEXT NOT NULL,
        created INTEGER NOT NULL,
        modified INTEGER NOT NULL,
        environment TEXT NOT NULL,
        targetBikeTier INTEGER NOT NULL,
        file BLOB NOT NULL,
        edited INTEGER NOT NULL DEFAULT 0,
        versions TEXT NOT NULL DEFAULT '[]'
    ) STRICT;
INSERT INTO "drafts" VALUES('dune','anna','Dune',4,9,'quarry',1,X'01',9,'[]');
CREATE TABLE eventPlayers (
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        lastEarned INTEGER NOT NULL,
        earned INTEGER NOT NULL,
        PRIMARY KEY (userId, eventId)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE eventRaces (
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        track INTEGER NOT NULL,
        used INTEGER NOT NULL,
        began INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (userId, eventId, track)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE eventSessions (
        userId TEXT NOT NULL,
        eventId INTEGER NOT NULL,
        track INTEGER NOT NULL,
        name TEXT NOT NULL,
        PRIMARY KEY (userId, eventId, track, name)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE feed (
        id INTEGER PRIMARY KEY,
        channel TEXT NOT NULL,
        posted INTEGER NOT NULL,
        message TEXT NOT NULL
    ) STRICT;
CREATE TABLE fields (
        userId TEXT NOT NULL,
        id TEXT NOT NULL,
        isPublic INTEGER NOT NULL,
        timestamp INTEGER NOT NULL,
        arrival INTEGER NOT NULL,
        value TEXT NOT NULL,
        PRIMARY KEY (userId, id)
    ) STRICT;
CREATE TABLE identities (
        service TEXT NOT NULL,
        id TEXT NOT NULL,
        userId TEXT NOT NULL,
        PRIMARY KEY (service, id)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE ladderRuns (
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
CREATE TABLE levelPlayers (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        progress INTEGER NOT NULL DEFAULT 0,
        attempts INTEGER NOT NULL DEFAULT 0,
        isFavorite INTEGER NOT NULL DEFAULT 0,
        countedUntil INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (levelId, userId)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "levelPlayers" VALUES('bo','hills',3,7,1,0);
CREATE TABLE levelRatings (
        levelId TEXT PRIMARY KEY,
        likes INTEGER NOT NULL,
        votes INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE levels (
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
INSERT INTO "levels" VALUES('hills','Hills','anna',5,1,1,'quarry','',7,X'CE');
CREATE TABLE packs (
        packId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        position INTEGER NOT NULL,
        PRIMARY KEY (levelId, packId)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE passwords (
        userId TEXT NOT NULL,
        hash BLOB NOT NULL,
        PRIMARY KEY (userId, hash)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "passwords" VALUES('anna',X'51');
INSERT INTO "passwords" VALUES('cleo',X'2BB80D537B1DA3E38BD30361AA855686BDE0EACD7162FEF6A25FE97BF527A25B');
CREATE TABLE ratings (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        isLiked INTEGER NOT NULL,
        PRIMARY KEY (userId, levelId)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE riddenShapes (
        levelId TEXT PRIMARY KEY,
        state TEXT NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE riders (state TEXT NOT NULL) STRICT;
CREATE TABLE rides (
        levelId TEXT NOT NULL,
        userId TEXT NOT NULL,
        time REAL NOT NULL,
        isSteered INTEGER NOT NULL,
        mark REAL NOT NULL,
        imprint BLOB NOT NULL
    ) STRICT;
INSERT INTO "rides" VALUES('zone1-01','anna',40.0,1,0.8300000429153442,X'E27A543F00000000E27A543FD89F124023750F40CDEA9240F4638B3F5D80DC40E27A543FEAEC12419242294078D137419FFD8E3FF0B15C41E27A543F22B08041E27A543F1D049341AA29BE3FF864A541F5289440C250B841F6289440BDA4CA41094153409946DD41E27A543F61F1EF41E27A543FAF220142E27A543FAC4C0A42');
CREATE TABLE scores (
        boardId TEXT NOT NULL,
        userId TEXT NOT NULL,
        time REAL NOT NULL,
        blobKey TEXT,
        turn INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (userId, boardId)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "scores" VALUES('event12|a','anna',30.0,NULL,0);
INSERT INTO "scores" VALUES('event12|b','anna',50.0,NULL,0);
INSERT INTO "scores" VALUES('event12|overall','anna',80.0,NULL,0);
INSERT INTO "scores" VALUES('event12|overall|SE','anna',80.0,NULL,0);
INSERT INTO "scores" VALUES('hills','anna',40.0,NULL,0);
INSERT INTO "scores" VALUES('event12|a','bo',30.0,NULL,0);
INSERT INTO "scores" VALUES('hills','bo',40.5,'run',0);
CREATE TABLE searches (
        userId TEXT PRIMARY KEY,
        began INTEGER NOT NULL,
        lastSeen INTEGER NOT NULL,
        trophies INTEGER NOT NULL,
        client TEXT NOT NULL,
        opponentId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        isReady INTEGER NOT NULL DEFAULT 0
    ) STRICT, WITHOUT ROWID;
CREATE TABLE tournamentPlayers (
        userId TEXT PRIMARY KEY,
        rating INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE tournamentQueue (
        userId TEXT PRIMARY KEY,
        tournamentId TEXT NOT NULL,
        since INTEGER NOT NULL,
        lastSeen INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE TABLE tournamentResults (
        gameId TEXT NOT NULL,
        userId TEXT NOT NULL,
        began INTEGER NOT NULL,
        levelId TEXT NOT NULL,
        rating INTEGER NOT NULL,
        change INTEGER NOT NULL DEFAULT 0,
        hasReported INTEGER NOT NULL DEFAULT 0,
        time REAL,
        distance REAL,
        PRIMARY KEY (gameId, userId)
    ) STRICT, WITHOUT ROWID;
CREATE TABLE users (
        id TEXT PRIMARY KEY,
        username TEXT UNIQUE COLLATE NOCASE,
        authentication INTEGER NOT NULL DEFAULT 0,
        avatarKey TEXT
    ) STRICT, WITHOUT ROWID;
INSERT INTO "users" VALUES('anna','Anna',1,'face');
INSERT INTO "users" VALUES('bo','Bo',0,NULL);
INSERT INTO "users" VALUES('cleo','Cleo',0,NULL);
CREATE TABLE versusPlayers (
        userId TEXT PRIMARY KEY,
        trophies INTEGER NOT NULL,
        matches INTEGER NOT NULL,
        pace REAL NOT NULL DEFAULT 0
    ) STRICT, WITHOUT ROWID;
INSERT INTO "versusPlayers" VALUES('bo',50,7,0.0);
CREATE TABLE wallets (
        userId TEXT PRIMARY KEY,
        modified INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE INDEX blobsOfUser ON blobs (userId, size);
CREATE INDEX challengesByTime ON challenges (created);
CREATE INDEX challengesOfUser ON challenges (userId, created);
CREATE INDEX draftsOfUser ON drafts (userId, created);
CREATE INDEX favoritesOfUser ON levelPlayers (userId, levelId) WHERE isFavorite;
CREATE INDEX feedByTime ON feed (posted);
CREATE INDEX levelsByName ON levels (name);
CREATE INDEX levelsByTime ON levels (uploaded);
CREATE INDEX levelsOfUser ON levels (creatorId);
CREATE INDEX packsInOrder ON packs (packId, position);
CREATE INDEX ratingsOfLevel ON ratings (levelId);
CREATE INDEX ridesByMark ON rides (mark);
CREATE INDEX ridesOfLevel ON rides (levelId);
CREATE INDEX ridesOfUser ON rides (userId);
CREATE INDEX scoresInOrder ON scores (boardId, time, turn, userId);
CREATE INDEX scoresOfBlob ON scores (blobKey);
CREATE INDEX tournamentResultsOfUser ON tournamentResults (userId, began);
CREATE TRIGGER avatarReplaced AFTER UPDATE OF avatarKey ON users
        WHEN old.avatarKey IS NOT new.avatarKey
        BEGIN DELETE FROM blobs WHERE key = old.avatarKey; END;
CREATE TRIGGER challengeDeleted AFTER DELETE ON challenges
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER challengeRunReplaced AFTER UPDATE OF blobKey ON challenges
        WHEN old.blobKey <> new.blobKey
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER draftDeleted AFTER DELETE ON drafts
        BEGIN DELETE FROM draftCopies WHERE draftId = old.id; END;
CREATE TRIGGER ladderRunDeleted AFTER DELETE ON ladderRuns
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER ratingAdded AFTER INSERT ON ratings
        BEGIN INSERT INTO levelRatings (levelId, likes, votes) VALUES (new.levelId, new.isLiked, 1)
            ON CONFLICT DO UPDATE SET likes = likes + excluded.likes, votes = votes + 1; END;
CREATE TRIGGER ratingDeleted AFTER DELETE ON ratings
        BEGIN UPDATE levelRatings SET likes = likes - old.isLiked, votes = votes - 1
            WHERE levelId = old.levelId; END;
CREATE TRIGGER scoreDeleted AFTER DELETE ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER scoreReplaced AFTER UPDATE OF blobKey ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
COMMIT;
PRAGMA user_version = 8;
