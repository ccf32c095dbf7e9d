#pragma once

#include "game/editor/DuplicateTrackPopup.h"

/// Asks for the name of a track in the editor.
class EditorTrackNamePopup : public DuplicateTrackPopup {
public:
    enum class Use {
        Draft,   ///< several drafts may share a name
        Publish  ///< the player hears of it when a published track has the name
    };

    /// Rejected when the player gives none.
    static Engine::Promise<std::string> GetTrackName(const std::string& defaultValue, Use use = Use::Draft);

    void OnClickSave() override;

    ENGINE_DESCRIBE(EditorTrackNamePopup, (DuplicateTrackPopup))

private:
    Use use = Use::Draft;
};
