#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"
#include "game/foundation/Path.h"
#include "game/levels/DraftVersions.h"
#include "game/levels/LevelEnvironmentType.h"

/// What there is to know of a draft, a track of the player's own that is not published, beside its track. All
/// who show or edit a draft share this one object: its id changes when the server first gets the draft.
struct DraftMeta {
    static constexpr std::string_view unnamedTrack = "unnamed track";

    std::string id = NewId();  ///< its own until the first upload, then the server's
    std::string name{unnamedTrack};
    LevelEnvironmentType environment{};
    std::string environmentVariation;  ///< names one of the LevelEffects
    int targetBikeTier = 1;            ///< the bikes that the track is made for
    std::string filename = id;         ///< of the level file; never changes
    bool isUploaded = false;           ///< the server has the draft, if not its newest edit
    bool hasUnsentEdits = false;       ///< the file on this device is newer than the server's
    bool isDeleted = false;            ///< it only waits until the server has deleted it, too
    Engine::DateTime created;          ///< in local time, like the next one
    Engine::DateTime modified;         ///< when the player last edited it, or never
    /// When the server last sent or got the newest file, by its clock; or never.
    Engine::DateTime lastSynced;
    DraftVersions::Names versions;        ///< of the file on this device; none if it is not known
    DraftVersions::Names serverVersions;  ///< of the server's file, as far as this device has heard
    bool isVersionNew = false;            ///< nobody else can know the newest of `versions` yet; not saved

    /// A draft that begins now.
    static std::shared_ptr<DraftMeta> New();

    /// Where this device has the track.
    Utils::Path localPath() const;
    bool isEdited() const { return modified != Engine::DateTime(); }
    bool canBePublished() const { return isEdited(); }
    /// Whether the player should be asked for a name: there is none, or one of less than 4 characters.
    bool isUnnamed() const;
    /// What players read for its name; files and the server have the same words for none in every language.
    std::string shownName() const;

    void OnRead();
    ENGINE_DESCRIBE(DraftMeta, (), id, name, environment, environmentVariation, targetBikeTier, filename,
                    isUploaded, hasUnsentEdits, isDeleted, created, modified, lastSynced, versions,
                    serverVersions)

private:
    static std::string NewId();
};
