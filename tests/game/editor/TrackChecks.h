#pragma once

#include "game/editor/TrackSelection.h"
#include "game/foundation/Bezier.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataFormat.h"

#include <algorithm>
#include <cstdlib>

#include <gtest/gtest.h>

// What holds for tracks in the editor, whoever edits them.

/// How many series of random edits a test tries: QRUX_SEEDS, if it is there.
inline int SeedCount(int usual) {
    const char* wanted = std::getenv("QRUX_SEEDS");
    return wanted ? std::atoi(wanted) : usual;
}

inline void ExpectSame(const TrackData& a, const TrackData& b) {
    ASSERT_EQ(a.points.size(), b.points.size());
    for (size_t i = 0; i < a.points.size(); ++i) {
        ASSERT_EQ(a.points[i]->position, b.points[i]->position);
        ASSERT_EQ(a.points[i]->controlLocalLeft, b.points[i]->controlLocalLeft);
        ASSERT_EQ(a.points[i]->controlLocalRight, b.points[i]->controlLocalRight);
        ASSERT_EQ(a.points[i]->material, b.points[i]->material);
    }
    ASSERT_EQ(a.lapOffset, b.lapOffset);
}

inline void ExpectSound(const TrackData& track) {
    ASSERT_EQ(track.points.front()->position, Engine::Vector3(0));
    ASSERT_GE(track.lapLength(), TrackData::minTrackLength);
    // What cannot be loaded is lost to the player. A curve that turns back leaves places without a height.
    LevelData level;
    level.trackData = TrackData(track);
    ExpectSame(LevelDataFormat::Read(nullptr, LevelDataFormat::Write(level)).trackData, track);
    for (size_t i = 1; i < track.points.size(); ++i) {
        const TrackPoint &left = *track.points[i - 1], &right = *track.points[i];
        float before = left.position.x;
        for (float t = 0.05f; t <= 1; t += 0.05f) {
            const float x = Utils::Bezier::GetPoint(left.position, left.controlRight(), right.controlLeft(),
                                                    right.position, t)
                                .x;
            ASSERT_GE(x, before - 0.001f) << "after the point at " << left.position.x;
            before = x;
        }
    }
}

/// An edit has changed the track within the stretches that were selected before and after it, and nowhere
/// else. What lies behind them may have moved as a whole.
inline void ExpectSameBeside(const TrackData& before, const LevelEditor::TrackSelection& selectedBefore,
                             const TrackData& after, const LevelEditor::TrackSelection& selectedAfter) {
    constexpr float margin = 0.5f, tolerance = 0.05f;  // metres
    const Engine::Vector3 moved = after.points.back()->position - before.points.back()->position;
    const auto expectSame = [&](float x, const Engine::Vector3& way) {
        // At a step, a place that is rounded makes a large difference.
        const auto [lowest, highest] =
            std::minmax({after.GetElevation(x + way.x - tolerance), after.GetElevation(x + way.x),
                         after.GetElevation(x + way.x + tolerance)});
        const float height = before.GetElevation(x) + way.y;
        ASSERT_GE(height, lowest - tolerance) << "at " << x;
        ASSERT_LE(height, highest + tolerance) << "at " << x;
    };
    float left = before.right(), right = before.left();
    const auto add = [&](const LevelEditor::TrackSelection& selection, float shift) {
        if (!selection.hasSelection()) return;
        left = std::min(left, selection.left());
        right = std::max(right, selection.right() - shift);
    };
    add(selectedBefore, 0);
    add(selectedAfter, moved.x);
    for (float x = margin; x < left - margin; x += margin) expectSame(x, {0, 0, 0});
    for (float x = right + margin; x < before.right() - margin; x += margin) expectSame(x, moved);
}
