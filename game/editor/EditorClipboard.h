#pragma once

#include "game/editor/TrackClip.h"

#include <optional>

namespace LevelEditor {

class Editor;

/// Copies, cuts, pastes and mirrors the selected stretch of an editor's track. It lasts as long as the
/// editor.
class EditorClipboard {
public:
    explicit EditorClipboard(Editor& host) : editor(host) {}

    /// A stretch is selected.
    bool canCopy() const;
    bool canPaste() const;

    // Without their stretch these do nothing.

    void Copy();
    /// Leaves the place selected where the stretch was. Like Delete it tells the player when the lap would
    /// become too short.
    void Cut() { Remove(true); }
    void Delete() { Remove(false); }
    /// Puts the copied stretch in the place of the selected one, or else in front of it, at its height. The
    /// place behind it is selected then, so that another one follows.
    void Paste(bool overWriteSelection = true) { Insert(false, overWriteSelection); }
    /// The same, mirrored.
    void Mirror(bool overWriteSelection = true) { Insert(true, overWriteSelection); }

private:
    void Insert(bool isMirrored, bool overWriteSelection);
    void Remove(bool moveClipToClipboard);

    Editor& editor;
    std::optional<TrackClip> clipboardClip;
};

}  // namespace LevelEditor
