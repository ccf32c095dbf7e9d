#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/InputField.h"
#include "game/menus/Popup.h"

/// Where the player tells of a fault. What he has written stays until it is sent or cancelled: he may close
/// the form to take pictures of other screens.
class BugReportPopup : public Popup<BugReportPopup> {
public:
    Engine::Ref<Engine::InputField> createTitleInput, createExpectedInput, createActualInput,
        createStepsInput, createDescriptionInput;
    Engine::Ref<Engine::Control> screenshotButton, sendButton;
    Engine::Ref<Engine::SceneObject> thumbnails;

    void Init();
    void OnChange();
    void OnClickAddScreenshot();
    void OnClickCreateBugReport();
    void OnClickCancelBugReport();

    ENGINE_DESCRIBE(BugReportPopup, (Popup), createTitleInput, createExpectedInput, createActualInput,
                    createStepsInput, createDescriptionInput, screenshotButton, sendButton, thumbnails,
                    OnChange, OnClickAddScreenshot, OnClickCreateBugReport, OnClickCancelBugReport)

private:
    void ShowScreenshots() const;
};
