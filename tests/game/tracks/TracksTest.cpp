/*
 * Plays the menus for drafts and published tracks against a server that a test can stop. Players
 * sign up as clients and publish by direct request, past the menu, while drafts are saved through
 * the manager on the phone; then the phone opens the menu as one of them. The checks mostly read
 * the names in the list that shows, so they cover sorting, searching, paging and what is kept on
 * the phone at once. Others ride a track, look at a builder's profile or test the rules for names
 * alone.
 */
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/ui/GridScroller.h"
#include "engine/ui/InputField.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/editor/Editor.h"
#include "game/foundation/News.h"
#include "game/hub/HUDProfile.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackName.h"
#include "game/menus/Popup.h"
#include "game/menus/TopBar.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/Player.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/tracks/MyTracksMenuDraftsTab.h"
#include "game/tracks/MyTracksMenuPublishedTab.h"
#include "game/tracks/UserTrackMode.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/game/levels/OnlineTest.h"

using namespace Engine;
using ZarvoNet::API::Qrux::PublishLevel;

namespace {

class PlayersTracks : public OnlineTest {
protected:
    // Starts the application for this player and opens the menu anew. The phone stays the same
    // between calls, so what was kept on it can be found again.
    void Open(const TestClient& who) {
        Start(phone, who);
        TopBar::SetActive(true);
        menu = MyTracksMenu::Open();
        application->RunFor(1);
    }
    void AddDraft(const char* name) {
        const auto draft = DraftMeta::New();
        draft->name = name;
        // The level gets a record of its own made from the draft, so the name has to be set before
        // this line.
        Settle(Service<DraftManager>().Save(draft, LevelData(std::make_shared<LevelMeta>(*draft))));
        // Saving here does not yet mean sent, so it waits until the server has the edits.
        RunUntil([&] { return !draft->hasUnsentEdits; });
    }
    static std::string Publish(const TestClient& builder, const std::string& name, size_t runs = 0) {
        LevelData level = LevelManager::GenerateLevelData(std::make_shared<LevelMeta>());
        if (runs > 0) {
            const auto file = GamePaths::bundledLevelDatas().WithFileName("zone1-01.data.qrux");
            level = LevelDataFormat::ReadShipped(nullptr, ReadFile(file.unsafePath()));
            // Fills up with copies of the first replay, or cuts the list if there are more. The
            // shipped level must have at least one, as the first of an empty list can't be read.
            level.replays.resize(runs, level.replays.front());
        }
        const PublishLevel::Request request{.name = name, .laps = 1, .environment = "Quarry"};
        return builder.Upload<PublishLevel>(request, LevelDataFormat::Write(level)).levelId;
    }
    /// Of three builders; the player's own ones are the oldest.
    void PublishThirty(const TestClient& player) const {
        // Builder 0 is the player with Track 0 to 9; two new ones follow with 10 to 19 and 20 to
        // 29. The highest number is therefore the newest.
        for (int builder = 0; builder < 3; ++builder) {
            const TestClient client = builder ? SignUp() : player;
            for (int i = 0; i < 10; ++i) Publish(client, "Track " + std::to_string(builder * 10 + i));
        }
    }
    void Click(const char* path) {
        Hand::Click(path);
        application->RunFor(1);
    }
    // 0.2 seconds are enough to filter what is already in the list. A test that needs an answer
    // from the server has to wait longer.
    void Search(const std::string& text) {
        menu->filterInputField->SetText(text);
        application->RunFor(0.2);
    }
    /// The names in the list that shows, from the top; "" for a turning wheel.
    static std::vector<std::string> shown() {
        std::vector<std::string> names;
        ForEachInScenes<GridScroller>([&](GridScroller& list) {
            // Cell 0 is no track, so it begins at 1. Cells without a view give null and are left
            // out, which means that rows scrolled out of sight may be missing.
            for (int i = 1; i < list.numberOfCells(); ++i)
                if (auto* row = static_cast<TrackRow*>(list.CellViewAt(i)))
                    names.push_back(row->normalEntry->isActive() ? row->trackName->text : "");
        });
        return names;
    }

    Ref<MyTracksMenu> menu;
};

using Names = std::vector<std::string>;

}  // namespace

TEST(TrackNames, AreCleanedAndCut) {
    using namespace TrackName;
    EXPECT_EQ(Validate(U'é'), U'é');
    EXPECT_EQ(Validate(U'ж'), U'?');
    // Only the ends are trimmed; the two spaces inside stay.
    EXPECT_EQ(Trim("  Mud  Hill "), "Mud  Hill");
    EXPECT_EQ(Trim(std::string(61, 'a')).size(), 60u);
    EXPECT_FALSE(IsLongEnough("  abc  "));
    // Four letters are enough although they take eight bytes. The four soft hyphens below take
    // eight bytes as well and count for nothing.
    EXPECT_TRUE(IsLongEnough("åäöå"));
    EXPECT_FALSE(IsLongEnough("\u00AD\u00AD\u00AD\u00AD"));  // nobody sees it
    EXPECT_TRUE(IsPossible("Åre 2"));
    // Each breaks one rule: too short, a space in front, combining marks, letters that are not
    // allowed.
    for (const char* name : {"abc", " Hill", "Hill\u0301\u0301", "Дюна"})
        EXPECT_FALSE(IsPossible(name)) << name;
    // The combining accent turns into a question mark while the soft hyphen disappears. If nothing
    // is left at all, the name becomes a question mark.
    EXPECT_EQ(Clean("Hi\u0301ll\u00AD"), "Hi?ll");
    EXPECT_EQ(Clean("\u00AD"), "?");
}

TEST_F(PlayersTracks, DraftsAreSortedSearchedCopiedAndDeleted) {
    const TestClient player = SignUp();
    Start(phone, player);
    for (const char* name : {"mud Hill", "Canyon", "Über alle Berge"}) AddDraft(name);
    Open(player);
    Click("ByName");
    EXPECT_EQ(shown(), (Names{"Canyon", "mud Hill", "Über alle Berge"}));

    // All words must be found, anywhere in the names of the track and of its builder.
    const std::pair<const char*, Names> searches[]{{"MUD ill", {"mud Hill"}},
                                                   {"berge, ME", {"Über alle Berge"}},
                                                   {"über", {"Über alle Berge"}},
                                                   {"mud berge", {}},
                                                   {" ,;+", {"Canyon", "mud Hill", "Über alle Berge"}}};
    // "ME" is in none of the track names and is found through the builder. Separators alone make
    // no word, so they leave the whole list.
    for (const auto& [text, found] : searches) {
        Search(text);
        EXPECT_EQ(shown(), found) << text;
    }
    // Narrows the list to one row, so the click on a button that each row has can only mean this
    // track.
    Search("canyon");
    Click("Clone");
    Keys::Press(Key::Enter);  // as good as the button
    Keys::Release(Key::Enter);
    application->RunFor(1);
    Search("");
    EXPECT_EQ(shown(), (Names{"Canyon", "Canyon (Copy)", "mud Hill", "Über alle Berge"}));
    Search("copy");
    Click("Remove");
    Click("Yes");
    Search("");
    EXPECT_EQ(shown(), (Names{"Canyon", "mud Hill", "Über alle Berge"}));
}

TEST_F(PlayersTracks, AreNotHiddenByWhatWasLookedForBeforeTheyWereMade) {
    const TestClient player = SignUp();
    Publish(SignUp(), "Canyon");
    Open(player);
    Settle(UserDataManager::LoadAll(application->helper()));
    Search("hill");
    Publish(player, "My Loop");
    // The track went straight to the server, so the menu has to be told by hand what the editor
    // would announce.
    News<LevelEditor::TrackPublished>()({});
    application->RunFor(1);
    // The search for "hill" does not fit this name, but a track just made must be seen all the
    // same.
    EXPECT_EQ(shown(), Names{"My Loop"});

    // A copy of somebody else's track.
    Click("Ways/All");
    Search("canyon");
    Click("Info");
    Click("Clone");
    Hand::Find<InputField>("Panel/Field").SetText("Gorge");
    Click("Panel/Save");
    while (Popup<>::current()) {
        Popup<>::current()->Close();
        application->RunFor(1);
    }
    EXPECT_EQ(shown(), Names{"Canyon"});
    Click("Ways/Drafts");
    // "canyon" was looked for last, and the new copy has to appear in spite of it.
    EXPECT_EQ(shown(), Names{"Gorge"});
}

TEST_F(PlayersTracks, WithoutANameSaySoInThePlayersLanguage) {
    const TestClient player = SignUp();
    Start(phone, player);
    AddDraft("Canyon");
    AddDraft(DraftMeta().name.c_str());
    Open(player);
    // The language changes while the menu is open. Search, list and the name proposed for the copy
    // must all use the new one.
    Localisation::SetLanguage("Swedish");
    Search("namn");
    EXPECT_EQ(shown(), Names{"namnlös bana"});
    Click("Clone");
    EXPECT_EQ(Hand::Find<InputField>("Panel/Field").text(), "namnlös bana (kopia)");
}

TEST_F(PlayersTracks, AreListedPageByPageAndKeptForLater) {
    const TestClient player = SignUp();
    PublishThirty(player);
    Open(player);
    Click("Ways/All");
    GridScroller& list = Hand::Find<GridScroller>("All/View");
    // One cell before the tracks, the first page of 25, and one for the turning wheel while more
    // is to come.
    EXPECT_EQ(list.numberOfCells(), 1 + 25 + 1);
    Publish(SignUp(), "Newest");  // moves all others one place on
    list.GlideTo(list.farthest());
    application->RunFor(3);
    // The new track pushes Track 5 from the end of the first page to the start of the second. It
    // comes twice but may be listed only once, so there are 30 tracks and not 31.
    EXPECT_EQ(list.numberOfCells(), 1 + 30);
    Click("All/Refresh");
    EXPECT_EQ(shown().at(0), "Newest");

    // An own one is deleted, and does not come back from the file.
    Click("Ways/Published");
    EXPECT_EQ(menu->slotsLabel->text, "10 of 10 slots");
    const std::string first = shown().at(0);
    Click("Info");
    Click("Delete");
    Click("Yes");
    EXPECT_NE(shown().at(0), first);
    // Without a server the list can only come from what the phone kept, and the deleted track must
    // be missing there too.
    StopServer();
    Open(player);
    Click("Ways/Published");
    EXPECT_NE(shown().at(0), first);
    EXPECT_EQ(menu->slotsLabel->text, "9 of 10 slots");
    // Nobody else's list of own tracks is there.
    Open(TestClient(player.url));
    Click("Ways/Published");
    EXPECT_TRUE(shown().empty());
    EXPECT_TRUE(menu->publishedTab->object().FindDescendant("Nothing")->isActive());
    EXPECT_FALSE(menu->publishedTab->object().FindDescendant("Notice")->isActive());
}

TEST_F(PlayersTracks, AreFoundAlsoWhenTheyAreNotHereYet) {
    const TestClient player = SignUp();
    PublishThirty(player);
    Open(player);
    Click("Ways/All");
    Search("track 3");
    // The first page holds Track 29 down to 5, so 23 and 13 are found at once, but Track 3 has to
    // come from the server.
    application->RunFor(1);
    EXPECT_EQ(shown(), (Names{"Track 23", "Track 13", "Track 3"}));
    const SceneObject& nothingFound = *menu->allTab->object().FindDescendant("NotFound");
    EXPECT_FALSE(nothingFound.isActive());
    Search("track x");
    EXPECT_TRUE(nothingFound.isActive());

    // Whoever deletes a track there finds it on no other tab.
    Search("track 3");
    // The search leaves three rows, and only Track 3 is the player's own, so the row is chosen by
    // its full name.
    ForEachInScenes<TrackRow>([](TrackRow& row) {
        if (row.trackName->text == "Track 3" && row.normalEntry->isActive())
            Hand::Click(*row.object().FindDescendant("Info"));
    });
    application->RunFor(1);
    Click("Delete");
    Click("Yes");
    Click("Ways/Published");
    // The search still holds: of the nine tracks left none has a 3 in its name.
    EXPECT_EQ(shown(), Names());
    EXPECT_EQ(menu->slotsLabel->text, "9 of 10 slots");
    Localisation::SetLanguage("Swedish");
    EXPECT_EQ(menu->slotsLabel->text, "9 av 10 platser");
}

TEST_F(PlayersTracks, AreRiddenAgainstThreeRunsAtMost) {
    const TestClient player = SignUp();
    Start(phone, player);
    const std::string id = Publish(SignUp(), "Crowded", 5);
    Open(player);
    Settle(UserDataManager::LoadAll(application->helper()));
    Click("Ways/All");
    // Set in the cached record before the race loads, so the name can be recognised among the
    // riders.
    LevelManager::GetCachedLevelMeta(id)->creatorName = "Ann";
    Click("Play");
    application->RunFor(5);
    auto* mode = FindInScenes<UserTrackMode>();
    ASSERT_TRUE(mode && mode->gameCore.isLoaded);
    // The player and three of the five runs.
    EXPECT_EQ(mode->gameCore.players().size(), 4u);
    EXPECT_EQ(mode->gameCore.players().back()->username, "Ann");
    Keys::Press(Key::Up);
    // Rides with the throttle held until the finish, for 90 seconds at most, so a bike that gets
    // stuck can't keep the test running.
    for (int i = 0; i < 90 && !mode->currentPlayer()->hasCrossedFinishLine; ++i) application->RunFor(1);
    Keys::Release(Key::Up);
    const auto& stats = UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data;
    const double way = stats.distanceTraveled;
    EXPECT_GT(way, 100);
    const SceneObject& hint = *HUD::game().finishHint;
    EXPECT_TRUE(hint.isActive());
    application->RunFor(0.5);
    Controllers::Move(ControllerPart::SouthButton, 1);
    application->RunFor(0.3);
    Controllers::Move(ControllerPart::SouthButton, 0);
    application->RunFor(0.5);
    EXPECT_FALSE(hint.isActive());
    EXPECT_FALSE(mode->gameCore.hasRaceStarted) << "it is the throttle, too";
    // The record is read through a reference, so this compares its present value with the copy
    // taken at the finish.
    EXPECT_EQ(stats.distanceTraveled, way);
    Keys::Press(Key::Escape);
    application->RunFor(0.1);
    Keys::Release(Key::Escape);
    application->RunFor(1);
    EXPECT_TRUE(FindInScenes<UserTrackMode>());  // it only pauses
    Hand::Click("Panel/Leave");
    application->RunFor(3);
    EXPECT_FALSE(FindInScenes<UserTrackMode>());
    EXPECT_EQ(Menu<>::current(), &*menu);

    // What was ridden before the last return to the gate is kept.
    auto& record = UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>();
    const int64_t attempts = stats.totalAttempts;
    EXPECT_GT(attempts, 0);
    // Empties the memory first, so the number compared below must have come back from the
    // download.
    record.ClearMemoryCache();
    Settle(record.Download(application->helper()));
    EXPECT_EQ(record.data.totalAttempts, attempts);

    // Everybody sees that it was ridden.
    const auto track = player.Ask<ZarvoNet::API::Qrux::GetPublishedLevels>({}).levels.at(0);
    EXPECT_EQ(track.globalAttempts, 1);
    EXPECT_EQ(track.playerAttempts, 1);
}

TEST_F(PlayersTracks, AreOnTheProfileOfTheirBuilder) {
    const TestClient builder = SignUp();
    for (const char* name : {"Mud Hill", "Canyon"}) Publish(builder, name);
    const auto names = [] {
        Names found;
        ForEachInScenes<TrackRow>([&](const TrackRow& row) { found.push_back(row.trackName->text); });
        return found;
    };
    const auto open = [&](const TestClient& who, const std::string& profile) {
        Open(who);
        HUDProfile::Open()->Setup(profile);
        application->RunFor(1);
        Click("Tabs/Tracks");
    };
    // An empty id opens the player's own profile; the stranger below has to name the builder's.
    open(builder, "");  // his own
    EXPECT_EQ(names().size(), 2u);
    open(SignUp(), builder.userId);
    EXPECT_EQ(names().size(), 2u);
    Click("Tracks/Name");
    EXPECT_EQ(names(), (Names{"Canyon", "Mud Hill"}));
    // A second press on the same heading turns the order round.
    Click("Tracks/Name");
    EXPECT_EQ(names(), (Names{"Mud Hill", "Canyon"}));
}
