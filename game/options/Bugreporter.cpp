/*
 * Keeps one report at a time: Open shows the form, TakeScreenshot adds pictures to the report, and
 * CreateBugReport sends it and empties it only on success. While a sending runs, isSending stops
 * both the form from opening and a second sending from starting. OnFrame sets which of the buttons
 * can be seen.
 */
#include "game/options/Bugreporter.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/ErrorUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/options/BugReportPopup.h"
#include "game/race/HUDDebugInfo.h"

using namespace Engine;

ENGINE_TYPE(Bugreporter)

void Bugreporter::Open() {
    if (form || isSending) return;
    form = BugReportPopup::Open();
    form->Init();
}

void Bugreporter::OnClickNewBug() {
    // While a report is being sent and no form is open, this click does nothing, because Open
    // returns early.
    form ? form->Close() : Open();
    Service<EventSystem>().BeginScreen();  // the button is for the opposite now
}

void Bugreporter::TakeScreenshot() {
    std::vector<Canvas*> own{&*canvas};
    if (form) own.push_back(&*form->canvas->canvas);
    // The viewers are off only during the capture, or the form and the buttons would be in the
    // picture.
    for (const Canvas* hidden : own) hidden->viewer()->SetEnabled(false);
    report.screenshots.push_back(std::make_shared<Texture>(Screen::Capture()));
    for (const Canvas* hidden : own) hidden->viewer()->SetEnabled(true);
}

void Bugreporter::CreateBugReport() {
    if (isSending) return;
    isSending = true;
    const Promise<> sent = report.Send(*this);
    GenericActivitySpinnerPopup::Open()->Init(Localisation::Text("BugReport/Sending"), sent);
    // Runs after success and failure alike, so a report that failed can be sent again.
    sent.Finally(*this, [this] { isSending = false; });
    sent.Done(*this, [this] {
        report = {};
        if (form) form->Close();
        AlertPopup::Show(AlertPopup::Type::Ok, "BugReport/SentTitle", "BugReport/Sent");
    });
    sent.Fail(*this, [](const Failure& failure) {
        GenericErrorPopup::Open()->Init(Localisation::Text("BugReport/Failed"),
                                        ErrorUtil::GetUserMessage(failure));
    });
}

void Bugreporter::OnFrame() {
    buttons->SetActive(*HUDDebugInfo::shouldShow || !report.isEmpty());
    settingsButton->SetActive(*HUDDebugInfo::shouldShow);
}
