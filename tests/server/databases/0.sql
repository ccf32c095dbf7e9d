BEGIN TRANSACTION;
CREATE TABLE blobs (
        key TEXT PRIMARY KEY,
        data BLOB NOT NULL
    ) STRICT;
INSERT INTO "blobs" VALUES('run',X'010203');
INSERT INTO "blobs" VALUES('face',X'01');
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
CREATE TABLE drafts (
        id TEXT PRIMARY KEY,
        userId TEXT NOT NULL,
        name TEXT NOT NULL,
        created INTEGER NOT NULL,
        modified INTEGER NOT NULL,
        environment TEXT NOT NULL,
        targetBikeTier INTEGER NOT NULL,
        file BLOB NOT NULL
    ) STRICT;
INSERT INTO "drafts" VALUES('dune','anna','Dune',4,9,'quarry',1,X'01');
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
CREATE TABLE levelPlayers (
        userId TEXT NOT NULL,
        levelId TEXT NOT NULL,
        progress INTEGER NOT NULL DEFAULT 0,
        attempts INTEGER NOT NULL DEFAULT 0,
        isFavorite INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (levelId, userId)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "levelPlayers" VALUES('bo','hills',3,7,1);
CREATE TABLE levels (
        id TEXT PRIMARY KEY,
        name TEXT NOT NULL UNIQUE COLLATE NOCASE,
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
CREATE TABLE scores (
        boardId TEXT NOT NULL,
        userId TEXT NOT NULL,
        time REAL NOT NULL,
        blobKey TEXT,
        PRIMARY KEY (boardId, userId)
    ) STRICT, WITHOUT ROWID;
INSERT INTO "scores" VALUES('event12|a','anna',30.0,NULL);
INSERT INTO "scores" VALUES('event12|a','bo',30.0,NULL);
INSERT INTO "scores" VALUES('event12|b','anna',50.0,NULL);
INSERT INTO "scores" VALUES('event12|overall','anna',80.0,NULL);
INSERT INTO "scores" VALUES('event12|overall','bo',30.0,NULL);
INSERT INTO "scores" VALUES('event12|overall|SE','anna',80.0,NULL);
INSERT INTO "scores" VALUES('hills','anna',40.0,NULL);
INSERT INTO "scores" VALUES('hills','bo',40.5,'run');
CREATE TABLE users (
        id TEXT PRIMARY KEY,
        username TEXT UNIQUE COLLATE NOCASE,
        authentication INTEGER NOT NULL DEFAULT 0,
        avatarKey TEXT
    ) STRICT, WITHOUT ROWID;
INSERT INTO "users" VALUES('anna','Anna',1,'face');
INSERT INTO "users" VALUES('bo','Bo',0,NULL);
CREATE TABLE wallets (
        userId TEXT PRIMARY KEY,
        modified INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
CREATE INDEX draftsOfUser ON drafts (userId, created);
CREATE INDEX levelsOfUser ON levels (creatorId);
CREATE INDEX levelsByTime ON levels (uploaded);
CREATE INDEX packsInOrder ON packs (packId, position);
CREATE INDEX scoresInOrder ON scores (boardId, time, userId);
CREATE INDEX scoresOfBlob ON scores (blobKey);
CREATE TRIGGER scoreDeleted AFTER DELETE ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER scoreReplaced AFTER UPDATE OF blobKey ON scores
        WHEN NOT EXISTS (SELECT 1 FROM scores WHERE blobKey = old.blobKey)
        BEGIN DELETE FROM blobs WHERE key = old.blobKey; END;
CREATE TRIGGER avatarReplaced AFTER UPDATE OF avatarKey ON users
        WHEN old.avatarKey IS NOT new.avatarKey
        BEGIN DELETE FROM blobs WHERE key = old.avatarKey; END;
COMMIT;
PRAGMA user_version = 0;
