/*
 * Puts a running editor under simulated fingers and keys, so that tests act on the board as a
 * player would and then read the track, the selection or the camera. World places become board
 * units through the editor's camera, so a place has to be worked out again once the camera has
 * moved. The gestures build on one another and run frames between inputs, which gives the editor
 * time to respond.
 */
#pragma once

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

/// A test with the track editor on the screen, and a finger. Places are on the board, which has 1280 x 720
/// units.
class BoardTest : public testing::Test {
protected:
    BoardTest() { Run(); }

    void Run(int frames = 2) {
        for (int i = 0; i < frames; ++i) application.RunFrame();
    }
    const TrackData& track() const { return editor.trackData(); }
    /// Where the track is on the board, or a place so many metres above it.
    Engine::Vector2 OnBoard(float x, float above = 0) const {
        return editor.camera.TransformWorldPointToHUD({x, track().GetElevation(x) + above});
    }
    static Engine::Vector2 PlaceOf(std::string_view knob) {
        return Hand::Find<Engine::Rectangle>(knob).position();
    }

    // Leaves the finger down, so the caller has to lift it. A frame follows each step: a way from
    // 100 to 200 passes 130 and 170.
    void Hold(const Engine::Vector2& from, const Engine::Vector2& to, int finger = 0) {
        Engine::Touches::Begin(from, finger);
        Run(1);
        for (const float share : {0.3f, 0.7f, 1.0f}) {
            Engine::Touches::Move(from + (to - from) * share, finger);
            Run(1);
        }
    }
    void Drag(const Engine::Vector2& from, const Engine::Vector2& to) {
        Hold(from, to);
        Engine::Touches::End();
        Run();
    }
    void DragBy(std::string_view knob, const Engine::Vector2& way) {
        Drag(PlaceOf(knob), PlaceOf(knob) + way);
    }
    void Tap(const Engine::Vector2& place) { Drag(place, place); }
    // The modifier goes down before the key and up after it, so a shortcut is seen whole.
    void Press(Engine::Key key, Engine::Key modifier = Engine::Key::None) {
        if (modifier != Engine::Key::None) Engine::Keys::Press(modifier);
        Engine::Keys::Press(key);
        Run(1);
        Engine::Keys::Release(key);
        if (modifier != Engine::Key::None) Engine::Keys::Release(modifier);
        Run();
    }

    // The order of these members matters: the application takes the folder's path, and the editor
    // is loaded once the application exists.
    TemporaryFolder folder;
    Engine::Application application{{.dataFolder = folder.path}};
    LevelEditor::Editor& editor = *Engine::Resources::Load<Engine::Template>("Editor/Editor")
                                       ->Instantiate()
                                       .Find<LevelEditor::Editor>();
    HUDEditor& overlay = *editor.overlay;
};
