#pragma once

#include "game/levels/LevelMeta.h"
#include "game/tracks/TrackRow.h"

/// A published track in a list: who built it, when, and how often it was ridden; it can be looked at and
/// raced. It lies beside a TrackRow.
class UserTracksTrackListEntry : public Engine::Component {
public:
    Engine::Ref<Engine::Text> builderName, published, attempts;

    /// The function hears when the player has deleted the track.
    void Init(std::shared_ptr<LevelMeta> level, bool showsBuilder, std::function<void()> whenDeleted);

    void OnClickInfo();
    void OnClickPlay();

    ENGINE_DESCRIBE(UserTracksTrackListEntry, (Engine::Component), builderName, published, attempts,
                    OnClickInfo, OnClickPlay)

private:
    std::shared_ptr<LevelMeta> meta;
    std::function<void()> onDeleteTrack;
};
