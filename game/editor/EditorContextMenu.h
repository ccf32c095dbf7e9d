#pragma once

#include "engine/data/Stream.h"
#include "engine/ui/Picture.h"
#include "game/editor/EditorPart.h"
#include "game/levels/LevelData.h"

/// The menu behind the three dots of the track editor.
class EditorContextMenu : public Engine::Component, public LevelEditor::EditorPart {
public:
    Engine::Ref<Engine::SceneObject> panel;    ///< and what catches a press beside it
    Engine::Ref<Engine::SceneObject> exports;  ///< only while the track is sculpted

    bool isShowing() const;
    void SetShowing(bool isShown);

    void OnClickMore() { SetShowing(!isShowing()); }
    void OnClickOptions();
    void OnClickPublish();
    void OnClickGlobalSettings();
    void OnClickNew();
    void OnClickExportVesk();
    void OnClickExportBrizl();

    ENGINE_DESCRIBE(EditorContextMenu, (Engine::Component), panel, exports, OnClickMore, OnClickOptions,
                    OnClickPublish, OnClickGlobalSettings, OnClickNew, OnClickExportVesk, OnClickExportBrizl)

private:
    using Writer = void (*)(Engine::Stream& stream, const LevelData& level);

    /// Writes the track for another game, and shows the player the folder with the file.
    void Export(const std::string& ending, Writer write);
};
