#pragma once

namespace LevelEditor {

class Editor;

/// What works on an editor's draft: its tools, all else on its board, and what takes the place of that. The
/// editor hands itself to each such part below it: to those of its own template before their OnCreate.
class EditorPart {
public:
    virtual ~EditorPart() = default;

    Editor& editor() const { return *owner; }

private:
    friend class Editor;
    Editor* owner = nullptr;
};

}  // namespace LevelEditor
