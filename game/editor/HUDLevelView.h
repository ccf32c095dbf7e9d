#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"
#include "game/editor/EditorPart.h"

#include <vector>

class HUDEditor;

/// The board itself, below all knobs. A tap on the track selects a place, a finger that moves along it a
/// stretch; beside the track a finger moves the board, and goes on moving it for a while. Two fingers, the
/// wheel, plus and minus show more or less of it.
class HUDLevelView : public Engine::Component,
                     public LevelEditor::EditorPart,
                     public Engine::PressTarget,
                     public Engine::DragTarget,
                     public Engine::WheelTarget {
public:
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;
    void OnClick(const Engine::PointerEvent& event) override;
    void OnWheel(float notches) override;
    void OnHide() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(HUDLevelView, (Engine::Component))

private:
    enum class State { Idle, PanZoom, Selecting };
    struct Finger {
        int id;
        Engine::Vector2 place;  ///< on the board, in units of its canvas
    };

    HUDEditor& overlay() const;
    Engine::Vector2 PlaceOf(const Engine::Vector2& pixel) const;
    /// Whether a finger there means the track.
    bool IsTouchingTrack(const Engine::Vector2& world) const;
    /// Selects a place of the world, on the lap that lies there.
    void BeginSelection(const Engine::Vector2& world);
    void Grab();
    /// Shows less of the world by some metres.
    void ZoomIn(float distance, const Engine::Vector2& place);

    State state = State::Idle;
    std::vector<Finger> fingers;        ///< two at most
    Engine::Vector2 grabbed{0, 0};      ///< the world's place below the first finger
    float selectionStart = 0;           ///< on the lap
    Engine::Vector2 panned{0, 0};       ///< metres in this frame
    Engine::Vector2 panMomentum{0, 0};  ///< metres in each 1/60 s
};
