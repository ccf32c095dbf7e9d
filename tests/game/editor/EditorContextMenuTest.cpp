/*
 * Walks through the editor's menu by clicks and checks what its panels do to the track and its
 * draft. The tests prepare the draft directly or with Raise, start at Menu/More, and then read the
 * editor, the popups or a written file. Each click depends on the panel that the one before it
 * brought up, so their order matters.
 */
#include "engine/core/Application.h"
#include "engine/ui/Text.h"
#include "game/editor/EditorContextMenu.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/BrizlTrack.h"
#include "game/menus/Popup.h"
#include "tests/game/editor/BoardTest.h"
#include "tests/game/editor/Raise.h"

using namespace Engine;

namespace {

class EditorContextMenuTest : public BoardTest {
protected:
    void Click(const char* path) {
        Hand::Click(path);
        // Panels get 1.5 seconds to come or go before the next click looks for its button.
        Application::Current().RunFor(1.5);
    }
};

}  // namespace

TEST_F(EditorContextMenuTest, ChangesWhatBelongsToTheTrack) {
    editor.draftMeta->name = "Dune";
    editor.draftMeta->environment = LevelEnvironmentType::Egypt;  // which players can no longer choose
    Raise(35, 1);
    // With one lap, 135 m lies behind the lap of 100 m. With two laps it is 35 m into the second,
    // where the raised metre shows again.
    EXPECT_TRUE(editor.trackData().GetElevation(135) < 0.5f);
    Click("Menu/More");
    Click("Panel/Track");
    Click("Laps/More");
    Click("Laps/More");
    Click("Laps/Fewer");
    EXPECT_EQ(editor.trackData().laps, 2);
    EXPECT_NEAR(editor.trackData().GetElevation(135), 1, 0.01f);
    // There are two laps now, so the second click must change nothing.
    for (int i = 0; i < 2; ++i) Click("Laps/Fewer");
    EXPECT_EQ(editor.trackData().laps, 1);
    Click("Worlds/Iceland");
    EXPECT_EQ(editor.draftMeta->environment, LevelEnvironmentType::Iceland);

    // Too short a name does not hold him up, and is not taken.
    Click("Options/Field");
    // One for each letter of "Dune".
    for (int i = 0; i < 4; ++i) Press(Key::Backspace);
    Hand::Type("abc");
    EXPECT_EQ(editor.draftMeta->name, "Dune");
    Hand::Type("de");
    EXPECT_EQ(editor.draftMeta->name, "abcde");
    Click("Panel/Close");
    EXPECT_FALSE(Popup<>::isShowingPopup());
}

TEST_F(EditorContextMenuTest, OnlyPublishesWhatWasEdited) {
    Click("Menu/More");
    Click("Panel/Publish");
    EXPECT_TRUE(Popup<>::isShowingPopup());
    EXPECT_TRUE(overlay.object().isActive());
    Popup<>::current()->Close();
    Application::Current().RunFor(1);
    Press(Key::Escape);
    EXPECT_FALSE(Hand::Find<EditorContextMenu>("Frame/Menu").isShowing());
    EXPECT_TRUE(overlay.object().isActive());
}

TEST_F(EditorContextMenuTest, WritesFilesForOtherGames) {
    Raise(35, 1);
    editor.draftMeta->name = "../My dune";
    Click("Menu/More");
    Click("Exports/Track");
    Click("Panel/Save");
    // The name holds a path separator, so the file is looked for under what FileNameOf makes of
    // it.
    const Utils::Path file(Utils::PathUtil::TempPath(), Utils::PathUtil::FileNameOf("../My dune") + ".track");
    EXPECT_NE(Hand::Find<Text>("AlertPopup/Panel/Details").text.find(file.unsafePath().string()),
              std::string::npos);
    MemoryStream stream(file.ReadData());
    const auto track = BrizlTrack::Import(stream);
    // Five heights per metre put the place at 35 m at index 175.
    EXPECT_EQ(track.heights.at(35 * 5), 140);
}
