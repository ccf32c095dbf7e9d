#pragma once

#include "engine/core/Promise.h"
#include "game/editor/EditorPart.h"

#include <boost/describe/enum.hpp>

/// What takes the place of the editor's board for a while. Its template is "Editor/TestMode" and so on.
enum class EditorModeType { Test, Publish };
BOOST_DESCRIBE_ENUM(EditorModeType, Test, Publish)

/// The component of such a template that shows it. It is made anew for each visit; see Editor::GoToMode.
class IEditMode : public LevelEditor::EditorPart {
public:
    virtual ~IEditMode() = default;
    /// The screen is covered. It is uncovered as soon as the promise is resolved; when it is rejected the
    /// player learns why, and is back on the board.
    virtual Engine::Promise<> OnEnter() = 0;
    /// The screen is covered again, and the mode is about to be removed.
    virtual void OnLeave() {}
};
