#pragma once

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Toggle.h"
#include "game/editor/EditorPart.h"
#include "game/editor/SculptToolType.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/menus/TabBar.h"
#include "game/menus/TooltipHandler.h"

class EditorContextMenu;
class EditorStartPosition;
class HUDReplayList;

/// On a button of the track editor: the tool that it hands to the player.
class ToolButton : public Engine::Component {
public:
    SculptToolType tool{};

    ENGINE_DESCRIBE(ToolButton, (Engine::Component), tool)
};

/// What the track editor shows: the board with the track on it, and the tools around it. Its buttons pass on
/// to LevelEditor::Editor what the player wants. Everything on the board places itself in each late frame.
class HUDEditor : public Engine::Component, public Engine::BackTarget, public LevelEditor::EditorPart {
public:
    enum class EditorViewMode {
        Minimalistic,  ///< the bare track
        Tools,
        ToolsAndTooltips
    };

    /// The whole canvas, its origin at the lower left.
    Engine::Ref<Engine::Rectangle> board;
    Engine::Ref<TabBar> modeTabs;
    Engine::Ref<TabBar> toolTabs;                         ///< each with its ToolButton
    std::vector<Engine::Ref<Engine::SceneObject>> tools;  ///< all that the bare view lacks
    Engine::Ref<Engine::SceneObject> sculpting;           ///< what only belongs to one of the two modes
    Engine::Ref<Engine::SceneObject> painting;
    // These take part while their buttons have something to do.
    Engine::Ref<Engine::CanvasGroup> undoGroup, redoGroup;
    std::vector<Engine::Ref<Engine::CanvasGroup>> stretchGroups;  ///< need a stretch that is selected
    std::vector<Engine::Ref<Engine::CanvasGroup>> pasteGroups;    ///< need one that was copied
    Engine::Ref<Engine::Picture> world;                           ///< behind the board
    Engine::Ref<Engine::Picture> viewIcon;
    Engine::Ref<TooltipHandler> tooltips;
    Engine::Ref<Engine::LocalisedText> hint;  ///< what to do next, for who has not shaped the track yet
    Engine::Ref<Engine::Toggle> flyingStart;  ///< test rides begin in motion
    Engine::Ref<EditorStartPosition> startPosition;
    Engine::Ref<HUDReplayList> replayList;
    Engine::Ref<EditorContextMenu> contextMenu;

    EditorViewMode viewMode() const { return view; }
    void SetViewMode(EditorViewMode mode);

    /// Whether buttons and keys do something now: no popup lies over them, and nothing is being dragged.
    bool inputEnabled() const;
    /// Whether the player is told what he can do: he asked for it, or has not shaped the track yet.
    bool isHelping() const;
    /// Whether a finger that was lifted from the board has pressed it. A drag ends in a click, too, when the
    /// finger is still on what it began on, and even when it was not allowed to begin.
    bool IsPress(const Engine::PointerEvent& event) const;
    /// How wide a finger is on the track, in metres.
    float fingerWidth() const;
    /// Asks whether something on the board may be dragged; `kind` is the same for all that can be at once.
    /// False while something of another kind is. Each true needs its Unregister.
    bool RegisterDrag(const Engine::SceneObject& kind);
    void UnregisterDrag(const Engine::SceneObject& kind);

    // These have changed.
    void ShowTool(SculptToolType type);
    void ShowEnvironment(LevelEnvironmentType environment);

    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnBack() override;

    void OnClickHome();
    void OnChangeMode(int tab);
    void OnChangeTool(int tab);
    void OnClickUndo();
    void OnClickRedo();
    void OnClickView();
    void OnClickCopy();
    void OnClickCut();
    void OnClickPaste();
    void OnClickMirror();
    void OnClickDelete();
    void OnClickPlay();

    ENGINE_DESCRIBE(HUDEditor, (Engine::Component), board, modeTabs, toolTabs, tools, sculpting, painting,
                    undoGroup, redoGroup, stretchGroups, pasteGroups, world, viewIcon, tooltips, hint,
                    flyingStart, startPosition, replayList, contextMenu, OnClickHome, OnChangeMode,
                    OnChangeTool, OnClickUndo, OnClickRedo, OnClickView, OnClickCopy, OnClickCut,
                    OnClickPaste, OnClickMirror, OnClickDelete, OnClickPlay)

private:
    void Take(SculptToolType type);
    template <SculptToolType type>
    void TakeTool() {
        Take(type);
    }
    void UseKeys();
    void ShowHint() const;
    void ShowWhatCanBeDone() const;

    EditorViewMode view = EditorViewMode::Tools;
    const Engine::SceneObject* dragged = nullptr;  ///< the kind
    int dragCount = 0;
};
