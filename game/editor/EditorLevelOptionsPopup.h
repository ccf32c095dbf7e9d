#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"
#include "game/menus/TabBar.h"

namespace LevelEditor {
class Editor;
}

/// What belongs to the track in the editor but is not its shape: its name, its laps and its world. It also
/// leads to the bike for test rides, and has a page where the player binds his keys anew.
class EditorLevelOptionsPopup : public Popup<EditorLevelOptionsPopup> {
public:
    Engine::Ref<Engine::InputField> levelNameInputField;
    Engine::Ref<Engine::SceneObject> tooShort;  ///< says that this is no name
    Engine::Ref<Engine::Text> lapsText;
    Engine::Ref<TabBar> environmentList;
    Engine::Ref<Engine::SceneObject> optionsContent, rebindContent;  ///< the pages

    void Init(LevelEditor::Editor& shownEditor);
    void BeforeLeave() override;
    void OnFrame() override;
    void OnBack() override;

    void OnLevelNameChanged();
    void OnClickLapsIncrease() { ChangeLaps(1); }
    void OnClickLapsDecrease() { ChangeLaps(-1); }
    void OnClickEnvironment(int card);
    void OnClickBikeInventory();
    void OnClickBindKeys();
    void OnClickClearBinds();

    ENGINE_DESCRIBE(EditorLevelOptionsPopup, (Popup), levelNameInputField, tooShort, lapsText,
                    environmentList, optionsContent, rebindContent, OnLevelNameChanged, OnClickLapsIncrease,
                    OnClickLapsDecrease, OnClickEnvironment, OnClickBikeInventory, OnClickBindKeys,
                    OnClickClearBinds)

private:
    void ChangeLaps(int change);

    Engine::Ref<LevelEditor::Editor> editor;
};
