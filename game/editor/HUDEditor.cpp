/*
 * Connects the editor's buttons and keys to the Editor and shows its state on the board. Clicks
 * and shortcuts end in the same handlers, which act only while inputEnabled() holds: no drag, no
 * popup, and the event system on. Tabs are set from the tool that the editor reports, not from the
 * click. Each late frame updates the hint and which buttons can be used, so other code need not
 * announce such changes.
 */
#include "game/editor/HUDEditor.h"

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorContextMenu.h"
#include "game/editor/EditorStartPosition.h"
#include "game/editor/HUDReplayList.h"
#include "game/foundation/CameraUtil.h"
#include "game/menus/Popup.h"
#include "game/play/BetaLogic.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using LevelEditor::Editor;
using LevelEditor::EditorTool;

ENGINE_TYPE(HUDEditor, ToolButton)

namespace {

// The values are the positions of the tabs, so their order must match that of the tabs on the
// board.
enum ModeTab { SculptTab, MaterialTab, PropsTab };

// Checks the control points as well, since a curve can rise between two points at height 0. A
// track without points counts as flat.
bool IsFlat(const TrackData& track) {
    constexpr float least = 0.01f;  // metres
    return std::ranges::all_of(track.points, [](const auto& point) {
        return std::abs(point->position.y) < least && std::abs(point->controlLocalLeft.y) < least &&
               std::abs(point->controlLocalRight.y) < least;
    });
}

}  // namespace

void HUDEditor::OnFirstFrame() {
    SetViewMode(view);
}

// --- What is shown

void HUDEditor::ShowTool(SculptToolType type) {
    // Only changes what is shown and does not select the tool in the editor. A type without a
    // button of its own leaves the tool tabs as they were.
    const bool isPainting = type == SculptToolType::Material;
    modeTabs->Choose(isPainting ? MaterialTab : SculptTab);
    const auto& buttons = toolTabs->object().children();
    for (size_t i = 0; i < buttons.size(); ++i)
        if (buttons[i]->Find<ToolButton>()->tool == type) toolTabs->Choose(static_cast<int>(i));
    // UseKeys reads this state too, to decide which shortcuts work.
    sculpting->SetActive(!isPainting);
    painting->SetActive(isPainting);
}

void HUDEditor::ShowEnvironment(LevelEnvironmentType environment) {
    // The name of the value is also that of the texture, so a new environment needs a picture with
    // the same name.
    const std::string name(NameOf(LevelEnvironmentTypeMethods::Safe(environment)));
    world->texture = Resources::Load<Texture>("Worlds/" + name);
}

void HUDEditor::SetViewMode(EditorViewMode mode) {
    view = mode;
    // The tools vanish in one mode only, while tooltips show in one only; the mode between has
    // tools without tooltips.
    for (SceneObject* tool : tools) tool->SetActive(view != EditorViewMode::Minimalistic);
    tooltips->areVisible = view == EditorViewMode::ToolsAndTooltips;
    tooltips->UpdateChildTooltips();
    viewIcon->texture = Resources::Load<Texture>(tooltips->areVisible ? "Icons/help" : "Icons/eye");
}

void HUDEditor::OnLateFrame() {
    ShowHint();
    ShowWhatCanBeDone();
}

bool HUDEditor::isHelping() const {
    // Whoever has a flat track is still at the beginning and gets hints even with tooltips off.
    return tooltips->areVisible || IsFlat(editor().trackData());
}

// Without a stretch that is selected no tool does anything. Who has ridden to the finish may want to show it.
void HUDEditor::ShowHint() const {
    const EditorTool* tool = editor().currentTool();
    const bool isWorking = tool && tool->hasWork();
    const bool isRidden =
        std::ranges::any_of(replayList->rides(), [](const auto& ride) { return ride->isWhole; });
    // A selection that a tool can work on takes precedence, so the hint to publish gives way as
    // soon as the player goes on editing.
    const bool canPublish = isRidden && !isWorking && !IsFlat(editor().trackData());
    hint->object().parent()->SetActive((isHelping() || canPublish) && !contextMenu->isShowing());
    // With a stretch selected, the term ends in the name of the current tool; a new tool therefore
    // needs a hint term of its own.
    const std::string next = canPublish ? "Publish" : isWorking ? std::string(NameOf(tool->type)) : "Select";
    const std::string term = "HUD/Editor/Hint" + next;
    // This runs every frame, so the text is set only when it changes.
    if (hint->term != term) hint->SetTerm(term);
}

void HUDEditor::ShowWhatCanBeDone() const {
    undoGroup->isInteractable = editor().canUndo();
    redoGroup->isInteractable = editor().canRedo();
    for (CanvasGroup* group : stretchGroups) group->isInteractable = editor().clipboard.canCopy();
    for (CanvasGroup* group : pasteGroups) group->isInteractable = editor().clipboard.canPaste();
}

void HUDEditor::OnClickView() {
    // Goes round the three modes: after 2 comes 0 again. A further mode would need a larger
    // divisor.
    SetViewMode(static_cast<EditorViewMode>((static_cast<int>(view) + 1) % 3));
}

// --- Who may do something

bool HUDEditor::inputEnabled() const {
    return dragCount == 0 && !Popup<>::isShowingPopup() && !Service<EventSystem>().isOff();
}

bool HUDEditor::IsPress(const PointerEvent& event) const {
    const float way = glm::distance(event.start, event.position);
    // The allowed way grows with the screen: at a height of 1080 pixels a finger may slip by less
    // than 15 and still count as pressing.
    return inputEnabled() && way < static_cast<float>(Screen::height()) / 72;
}

float HUDEditor::fingerWidth() const {
    // From pixels to units of the board, then to metres: 120 pixels at a scale of 2 and 30 units
    // per metre make 2 m. The result thus changes with the zoom.
    return Utils::CameraUtil::FingerWidthInScreen() / object().Find<Canvas>()->root().scale() /
           editor().camera.unitsPerMetre();
}

bool HUDEditor::RegisterDrag(const SceneObject& kind) {
    // Several fingers may drag the same kind of thing at once, but no second kind joins in. Kinds
    // are told apart by the address of the object, so callers must pass the same one each time.
    if (dragCount > 0 && dragged != &kind) return false;
    dragged = &kind;
    ++dragCount;
    return true;
}

void HUDEditor::UnregisterDrag(const SceneObject& kind) {
    // Calls for a kind that does not hold the drag are ignored, and the count cannot fall below
    // zero. Each successful RegisterDrag needs one of these, or input stays off.
    if (dragCount > 0 && dragged == &kind) --dragCount;
}

// --- Buttons and keys

// What was begun on the board ends before the editor does.
void HUDEditor::OnBack() {
    // One step at a time: first the menu closes, then the selection goes, and only then is the
    // editor left.
    if (contextMenu->isShowing())
        contextMenu->SetShowing(false);
    else if (Service<Editor>().selection.hasSelection() && inputEnabled())
        Service<Editor>().Deselect();
    else
        OnClickHome();
}

void HUDEditor::OnClickHome() {
    if (inputEnabled()) Editor::Exit();
}

void HUDEditor::OnChangeMode(int tab) {
    if (tab == PropsTab) BetaLogic::RestrictBeta();
    if (tab != PropsTab && inputEnabled())
        editor().SelectTool(tab == MaterialTab ? SculptToolType::Material : SculptToolType::Curve);
    // The click has already moved the tab; this puts it back if the change was refused.
    ShowTool(editor().selectedToolType());  // also when it is the one before
}

void HUDEditor::OnChangeTool(int tab) {
    Take(toolTabs->object().children()[static_cast<size_t>(tab)]->Find<ToolButton>()->tool);
}

void HUDEditor::Take(SculptToolType type) {
    if (inputEnabled()) editor().SelectTool(type);
    // If input was off, the tabs return to the tool that is still selected.
    ShowTool(editor().selectedToolType());
}

void HUDEditor::OnClickUndo() {
    if (inputEnabled()) editor().Undo();
}

void HUDEditor::OnClickRedo() {
    if (inputEnabled()) editor().Redo();
}

void HUDEditor::OnClickCopy() {
    if (inputEnabled()) editor().clipboard.Copy();
}

void HUDEditor::OnClickCut() {
    if (inputEnabled()) editor().clipboard.Cut();
}

void HUDEditor::OnClickPaste() {
    if (inputEnabled()) editor().clipboard.Paste();
}

void HUDEditor::OnClickMirror() {
    if (inputEnabled()) editor().clipboard.Mirror();
}

void HUDEditor::OnClickDelete() {
    if (inputEnabled()) editor().clipboard.Delete();
}

void HUDEditor::OnClickPlay() {
    if (inputEnabled()) editor().ToTestMode();
}

void HUDEditor::OnFrame() {
    if (inputEnabled()) UseKeys();
}

void HUDEditor::UseKeys() {
    struct Shortcut {
        Key key;
        void (HUDEditor::*action)();
        bool isForPainting = false;
    };
    // Runs at most one action a frame, the first in the list whose key went down. While painting,
    // only the entries marked for it count.
    const auto useFirst = [this](std::initializer_list<Shortcut> shortcuts) {
        for (const Shortcut& shortcut : shortcuts)
            if (Keys::wentDown(shortcut.key) && (sculpting->isActiveItself() || shortcut.isForPainting))
                return (this->*shortcut.action)();
    };
    // Returns even when no key matches, so that D or S with Control held does not take a tool.
    if (Keys::isUsed(Key::LeftControl) || Keys::isUsed(Key::LeftCommand))
        return useFirst(
            {{Key::C, &HUDEditor::OnClickCopy},
             {Key::X, &HUDEditor::OnClickCut},
             {Key::V, &HUDEditor::OnClickPaste},
             {Key::Z, Keys::isUsed(Key::LeftShift) ? &HUDEditor::OnClickRedo : &HUDEditor::OnClickUndo,
              true}});
    // Shortcuts without a mark, such as P for the test ride, work only while the sculpting tools
    // are shown.
    useFirst({{Key::Space, &HUDEditor::OnClickView, true},
              {Key::P, &HUDEditor::OnClickPlay},
              {Key::M, &HUDEditor::OnClickMirror},
              {Key::D, &HUDEditor::TakeTool<SculptToolType::Curve>},
              {Key::S, &HUDEditor::TakeTool<SculptToolType::Whoops>},
              {Key::A, &HUDEditor::TakeTool<SculptToolType::Scale>},
              {Key::W, &HUDEditor::TakeTool<SculptToolType::Draw>}});
}
