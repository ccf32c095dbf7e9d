/*
 * Drives a bug report from the help popup to the files that the server stores, and then checks the
 * floating button under a drag. The first test is one long story in which the steps build on each
 * other: a draft is begun, closed, taken up again from the button, refused while the server is
 * down and sent once it is back. Only then are the stored files compared with what was seen on the
 * way.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "engine/input/Touches.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Rectangle.h"
#include "game/hub/MainMenu.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/options/BugReportPopup.h"
#include "game/options/Bugreporter.h"
#include "game/options/NeedHelpPopup.h"
#include "game/shell/EntryPoint.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/ServerInside.h"

using namespace Engine;

namespace {

Popup<>* uppermost() {
    return Popup<>::current();
}

// A dynamic_cast of null gives null, so this is false as well when no popup is open. It takes no
// arguments and can therefore be handed to RunUntil as a condition.
template <class T>
bool IsUppermost() {
    return dynamic_cast<T*>(uppermost());
}

}  // namespace

TEST(ReportFlow, AFaultIsToldWithPicturesAndTheLog) {
    const TemporaryFolder folder;
    Application application({.dataFolder = folder.path / "player"});
    ServerInside server(1, folder.path);
    application.preferences.SetInt("AgreedToTOS", 1);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil([] { return CurrentMenu<MainMenu>() && !uppermost(); });

    NeedHelpPopup::Open();
    application.RunFor(1);
    Hand::Click("NeedHelpPopup/Panel/Report");
    RunUntil(IsUppermost<BugReportPopup>);
    Hand::Click("Panel/Title");
    Hand::Type("The wheel sinks");
    Hand::Click("Panel/Picture");

    // Another screen is worth a picture, too.
    Hand::Click("Panel/Close");
    application.RunFor(1);
    EXPECT_FALSE(uppermost());
    // Taken with the form closed and the button in view, to be held against the sent picture at
    // both of these places.
    const Image seen = Screen::Capture();
    Hand::Click("Buttons/Bug");
    RunUntil(IsUppermost<BugReportPopup>);
    EXPECT_EQ(Hand::Find<InputField>("Panel/Title").text(), "The wheel sinks");
    Hand::Click("Panel/Picture");

    // This entry is logged first but has to be found after the next one below: the log goes out
    // with the newest entry on top.
    Log::Error("The older entry");
    // The password and the token have to arrive as ***, while id and page stay readable.
    Log::Error(R"(Sent {"password":"hunter2","id":7} to /a?token=abc&page=2)");
    // A failed sending must end in an error popup and leave the title in the form behind it.
    server.isDown = true;
    Hand::Click("Panel/Send");
    RunUntil(IsUppermost<GenericErrorPopup>, 60);
    uppermost()->Close();
    application.RunFor(1);
    EXPECT_EQ(Hand::Find<InputField>("Panel/Title").text(), "The wheel sinks");

    server.isDown = false;
    Hand::Click("Panel/Send");
    RunUntil([] { return Service<Bugreporter>().report.isEmpty(); }, 60);
    EXPECT_FALSE(FindInScenes<BugReportPopup>());
    EXPECT_THROW(Hand::Find("Buttons/Bug"), std::runtime_error);  // nobody needs it any more

    const std::filesystem::path report = *std::filesystem::directory_iterator(folder.path / "reports");
    EXPECT_TRUE(ReadFile(report / "report.txt").starts_with("The wheel sinks\n"));
    const std::string log = ReadFile(report / "log.txt");
    EXPECT_LT(log.find(R"(Error: Sent {"password":"***","id":7} to /a?token=***&page=2)"),
              log.find("The older entry"));
    // Picture was clicked twice, and screenshot1 is the later one, so a screenshot2 would be one
    // too many.
    EXPECT_FALSE(exists(report / "screenshot2.png"));
    const Image sent = Image::Decode(ReadFile(report / "screenshot1.png"));
    ASSERT_EQ(sent.width(), seen.width());
    // Where the form was.
    for (const int x : {400, 800}) EXPECT_NEAR(sent.At(x, 500)[0], seen.At(x, 500)[0], 8);
    // Where the button was.
    EXPECT_NE(sent.At(60, 300), seen.At(60, 300));
}

TEST(ReportFlow, TheButtonStaysOnTheScreenAndADragPressesNothing) {
    Application application;
    Service<Bugreporter>().report.title = "Something";
    application.RunFor(0.1);
    Rectangle& buttons = Hand::Find<Rectangle>("Screen/Buttons");
    // Goes by way of the midpoint with a frame after each step, so that the program sees a
    // movement and not one jump. The second after the release gives a popup time to show, if the
    // drag had pressed the button.
    const auto drag = [&](const Vector2& from, const Vector2& to) {
        Touches::Begin(from);
        application.RunFrame();
        Touches::Move((from + to) * 0.5f);
        application.RunFrame();
        Touches::Move(to);
        application.RunFrame();
        Touches::End();
        application.RunFor(1);
    };
    drag({60, 300}, {2000, 2000});
    // Half of the room left beside the buttons is as far as they can go from the middle: a width
    // of 1000 and buttons of 100 would give 450.
    const Vector2 room = (Canvas::leastSize - buttons.size()) * 0.5f;
    EXPECT_EQ(buttons.position(), room);
    EXPECT_FALSE(uppermost());
}
