#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Canvas.h"
#include "game/options/BugReport.h"

class BugReportPopup;

/// Takes reports of faults. Its button lies over every screen as long as there is a report that has not been
/// sent; developers always see it, beside the DeveloperSettingsButton.
class Bugreporter : public Engine::Component {
public:
    static constexpr std::string_view templatePath = "Menu/Bugreporter";

    BugReport report;  ///< that the player writes
    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Engine::SceneObject> buttons, settingsButton;

    /// Shows the form.
    void Open();
    /// Closes the form if it is open.
    void OnClickNewBug();

    /// Adds what the player would see without the form and the buttons.
    void TakeScreenshot();
    /// Sends the report. It is kept until the server has it.
    void CreateBugReport();

    void OnFrame() override;

    ENGINE_DESCRIBE(Bugreporter, (Engine::Component), canvas, buttons, settingsButton, OnClickNewBug)

private:
    Engine::Ref<BugReportPopup> form;
    bool isSending = false;
};
