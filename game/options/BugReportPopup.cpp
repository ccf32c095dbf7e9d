/*
 * Connects the form's fields and buttons to the report kept by Bugreporter. Init fills the fields
 * from it, OnChange writes them back, and ShowScreenshots brings the pictures up to date. As the
 * report lives outside the popup, it does not depend on the form staying open; cancelling empties
 * it before the form closes.
 */
#include "game/options/BugReportPopup.h"

#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/Picture.h"
#include "game/options/Bugreporter.h"

using namespace Engine;

ENGINE_TYPE(BugReportPopup)

void BugReportPopup::Init() {
    // The first field would tell that the others are empty.
    const BugReport report = Service<Bugreporter>().report;
    createTitleInput->SetText(report.title);
    createExpectedInput->SetText(report.expected);
    createActualInput->SetText(report.actual);
    createStepsInput->SetText(report.steps);
    createDescriptionInput->SetText(report.description);
    // Puts back what OnChange may have overwritten with fields that were still empty.
    Service<Bugreporter>().report = report;
    sendButton->isInteractable = !report.title.empty();
    ShowScreenshots();
}

void BugReportPopup::OnChange() {
    BugReport& report = Service<Bugreporter>().report;
    report.title = createTitleInput->text();
    report.expected = createExpectedInput->text();
    report.actual = createActualInput->text();
    report.steps = createStepsInput->text();
    report.description = createDescriptionInput->text();
    // Without a title the button stays off, whatever the other fields hold.
    sendButton->isInteractable = !report.title.empty();
}

void BugReportPopup::OnClickAddScreenshot() {
    Service<Bugreporter>().TakeScreenshot();
    ShowScreenshots();
}

void BugReportPopup::ShowScreenshots() const {
    const auto& screenshots = Service<Bugreporter>().report.screenshots;
    screenshotButton->isInteractable = screenshots.size() < BugReport::mostScreenshots;
    const auto thumbnail = Resources::Load<Template>("Developer/Screenshot");
    // Adds only what is missing: with 2 thumbnails and 3 screenshots, just index 2 is made. This
    // needs one child for each screenshot, in the same order.
    for (size_t i = thumbnails->children().size(); i < screenshots.size(); ++i)
        thumbnail->Instantiate(&*thumbnails).FindInChildren<Picture>()->texture = screenshots[i];
}

void BugReportPopup::OnClickCreateBugReport() {
    Service<Bugreporter>().CreateBugReport();
}

void BugReportPopup::OnClickCancelBugReport() {
    Service<Bugreporter>().report = {};
    Close();
}
