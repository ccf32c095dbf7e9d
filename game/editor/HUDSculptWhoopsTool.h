#pragma once

#include "game/editor/EditorHandle.h"
#include "game/editor/EditorTool.h"
#include "game/editor/HandleLine.h"

/// Lays a row of bumps over the selected stretch, on top of the shape that it has. Knobs set how high and how
/// far apart they are, move them along, and let them fade at either end. A line shows them until a press on
/// the button in the middle makes them part of the track.
class HUDSculptWhoopsTool : public LevelEditor::EditorTool {
public:
    Engine::Ref<EditorHandle> leftSmoothHandle, rightSmoothHandle, amplitudeHandle, periodHandle,
        offsetHandle;
    Engine::Ref<HandleLine> leftSmoothLine, rightSmoothLine, amplitudeLine, periodLine, whoopsLine;
    Engine::Ref<Engine::Rectangle> applyButton;

    void OnSelectionChanged() override;
    void OffsetSelection(const Engine::Vector3& offset) override;
    void ApplyToolSettings(const LevelEditor::Change::ISettings& kept) override;
    void Refresh() override;

    void OnMoveAmplitude(Engine::Vector2 place);
    void OnMovePeriod(Engine::Vector2 place);
    void OnMoveOffset(Engine::Vector2 place);
    void OnReleaseOffset() { inputOffset = 0; }
    void OnMoveLeftSmooth(Engine::Vector2 place);
    void OnMoveRightSmooth(Engine::Vector2 place);
    void OnClickApply();

    ENGINE_DESCRIBE(HUDSculptWhoopsTool, (EditorTool), leftSmoothHandle, rightSmoothHandle, amplitudeHandle,
                    periodHandle, offsetHandle, leftSmoothLine, rightSmoothLine, amplitudeLine, periodLine,
                    whoopsLine, applyButton, OnMoveAmplitude, OnMovePeriod, OnMoveOffset, OnReleaseOffset,
                    OnMoveLeftSmooth, OnMoveRightSmooth, OnClickApply)

private:
    /// All in metres. They last from one stretch to the next.
    struct WhoopsToolSettings : LevelEditor::Change::ISettings {
        float smoothLeft = 0, smoothRight = 0;  ///< how wide the bumps fade at the stretch's ends
        float amplitude = 0.4f;                 ///< of a bump above the track, and a dip below it
        float period = 3.5f;                    ///< from one bump to the next
        float offset = 0;                       ///< a place on the lap from which the track rises to a bump

        float largestAmplitude() const { return period / 5 + 0.05f; }
    };
    /// What is added to the track at a place.
    struct Wave {
        float height, slope;
    };

    float GetAmplitudeScale(float x) const;
    Wave GetWave(float x) const;
    LevelEditor::TrackClip CreateClip() const;
    void UpdateWhoopsLine();

    WhoopsToolSettings settings;
    float inputOffset = 0;  ///< how far the player has just dragged the bumps along
};
