#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/editor/EditorPublishMode.h"
#include "game/menus/Menu.h"

/// A row of EditorPublishReplayMenu.
class EditorPublishReplayEntry : public Engine::Component {
public:
    using Run = LevelEditor::EditorPublishMode::Run;

    Engine::Ref<Engine::Text> time;
    Engine::Ref<Engine::SceneObject> filled, empty;      ///< one of them shows
    Engine::Ref<Engine::SceneObject> currentBackground;  ///< of the run that was just recorded
    std::vector<Engine::Ref<Engine::Control>> buttons;

    void Setup(Run shownRun, bool isCurrent);
    void OnClickDelete();
    void OnClickPreview();

    ENGINE_DESCRIBE(EditorPublishReplayEntry, (Engine::Component), time, filled, empty, currentBackground,
                    buttons, OnClickDelete, OnClickPreview)

private:
    Run run;
};

/// The runs that travel with a track, and the button that publishes it.
class EditorPublishReplayMenu : public BareMenu<EditorPublishReplayMenu> {
public:
    using Run = LevelEditor::EditorPublishMode::Run;

    std::vector<Engine::Ref<EditorPublishReplayEntry>> entries;  ///< the last one is for a run too many
    Engine::Ref<Engine::Control> publishButton;
    Engine::Ref<Engine::Picture> world;

    /// With the run that was just recorded, or none.
    void Setup(LevelEditor::EditorPublishMode& publishMode, const Run& newRun);
    /// Tells the player when he has published as many tracks as he may, before he rides for one more.
    void AskForRoom();
    /// When the player really wants that.
    void Delete(Run run);
    void Preview(const Run& run) { mode->Preview(run); }

    void BeforeEnter() override;
    void OnClickClose() override;
    void OnClickRecord();
    void OnClickPublish();

    ENGINE_DESCRIBE(EditorPublishReplayMenu, (BareMenu), entries, publishButton, world, OnClickRecord,
                    OnClickPublish)

private:
    void Publish(const std::string& trackName);

    Engine::Ref<LevelEditor::EditorPublishMode> mode;
    Run currentReplay;
};
