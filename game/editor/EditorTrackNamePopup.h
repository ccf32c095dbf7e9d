#pragma once

#include "engine/ui/LocalisedText.h"
#include "game/editor/DuplicateTrackPopup.h"

/// Asks for the name of a track in the editor.
class EditorTrackNamePopup : public DuplicateTrackPopup {
public:
    enum class Use {
        Draft,         ///< several drafts may share a name
        WayToPublish,  ///< likewise, but first come the runs
        Publish        ///< the player hears of it when a published track has the name
    };

    /// Rejected when the player gives none.
    static Engine::Promise<std::string> GetTrackName(const std::string& defaultValue, Use use = Use::Draft);

    Engine::Ref<Engine::LocalisedText> submitLabel;

    void OnClickSave() override;

    ENGINE_DESCRIBE(EditorTrackNamePopup, (DuplicateTrackPopup), submitLabel)

private:
    Use use = Use::Draft;
};
