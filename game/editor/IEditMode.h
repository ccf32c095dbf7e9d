#pragma once

/// What takes the place of the editor's board for a while.
enum class EditorModeType { Test, Publish };

/// A component of the editor's template, "Editor/Editor", that shows such a thing; see Editor::GoToMode.
class IEditMode {
public:
    virtual ~IEditMode() = default;
    virtual EditorModeType type() const = 0;
    /// The screen is covered. Whoever enters uncovers it, by OldLoadingScreen::Hide, when there is something
    /// to see.
    virtual void OnEnter() = 0;
    /// The screen is covered again.
    virtual void OnLeave() = 0;
};
