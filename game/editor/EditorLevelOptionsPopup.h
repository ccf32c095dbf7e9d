#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"
#include "game/menus/garage/TabBar.h"

/// What belongs to the track in the editor but is not its shape: its name, its laps and its world. It also
/// leads to the bike for test rides.
class EditorLevelOptionsPopup : public Popup<EditorLevelOptionsPopup> {
public:
    Engine::Ref<Engine::InputField> levelNameInputField;
    Engine::Ref<Engine::Text> lapsText;
    Engine::Ref<TabBar> environmentList;

    void Init();
    void BeforeLeave() override;

    void OnLevelNameChanged();
    void OnClickLapsIncrease() { ChangeLaps(1); }
    void OnClickLapsDecrease() { ChangeLaps(-1); }
    void OnClickEnvironment(int card);
    void OnClickBikeInventory();

    ENGINE_DESCRIBE(EditorLevelOptionsPopup, (Popup), levelNameInputField, lapsText, environmentList,
                    OnLevelNameChanged, OnClickLapsIncrease, OnClickLapsDecrease, OnClickEnvironment,
                    OnClickBikeInventory)

private:
    void ChangeLaps(int change);
};
