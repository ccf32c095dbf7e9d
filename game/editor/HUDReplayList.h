#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Text.h"
#include "game/editor/TestRide.h"

#include <vector>

/// A row of HUDReplayList.
class HUDReplayListEntry : public Engine::Component {
public:
    Engine::Ref<Engine::Text> timeText;

    /// None hides the row.
    void SetReplay(const LevelEditor::TestRide* ride);
    void OnClickDelete();

    ENGINE_DESCRIBE(HUDReplayListEntry, (Engine::Component), timeText, OnClickDelete)
};

/// The best test rides on the track, as many as there are rows. Each has the colour of its bike on the board.
class HUDReplayList : public Engine::Component {
public:
    using Ride = std::shared_ptr<LevelEditor::TestRide>;

    std::vector<Engine::Ref<HUDReplayListEntry>> replayEntries;

    /// The best one first: whole rides, then others to the finish, both by their time, then the rest by how
    /// far they went. Rides on what the track was before come last.
    const std::vector<Ride>& rides() const { return kept; }
    /// None behind the last one.
    Ride GetReplay(size_t index) const { return index < kept.size() ? kept[index] : nullptr; }
    bool IsReplayValidForPublishing(size_t index) const {
        return index < kept.size() && kept[index]->isValidForPublishing;
    }
    /// What it covers of the board together with the bar above it, from the upper edge in units of the
    /// canvas.
    float coveredHeight() const { return kept.empty() ? 120 : 224; }
    /// The track is another one now.
    void InvalidateReplays();

    void AddReplay(Ride ride);
    void RemoveEntry(const HUDReplayListEntry& entry);
    void Clear();

    void OnCreate() override { Show(); }

    ENGINE_DESCRIBE(HUDReplayList, (Engine::Component), replayEntries)

private:
    void Show() const;

    std::vector<Ride> kept;
};
