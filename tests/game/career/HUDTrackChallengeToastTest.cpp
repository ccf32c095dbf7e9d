/*
 * Drives the challenge toast through a race by setting the fields of a challenge by hand and
 * running the application for measured times. The toast watches the challenge it got from Init, so
 * a changed field shows after the next frames without a call to the toast. The first test covers
 * when it comes and goes, the second which mark it shows for a given place, boss race and saved
 * state.
 */
#include "engine/core/Application.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Text.h"
#include "game/backend/UserDataManager.h"
#include "game/career/CareerMode.h"
#include "game/career/CareerOverlay.h"
#include "game/career/HUDTrackChallengeToast.h"
#include "game/missions/Missions.h"
#include "game/missions/challenges/ProgressText.h"
#include "game/missions/challenges/TrackChallenge.h"

#include <gtest/gtest.h>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Missions;

namespace {

// A challenge that ignores all mission events, so its progress, failure and completion change only
// when a test sets them. Progress is a share of four flips: 0.5 reads as "2/4".
struct FourFlips : TrackChallenge {
    FourFlips() { id = "4_flips"; }
    void Hear(const MissionEvent& /*event*/) override {}
    Icon icon() const override { return Icon::Backflip; }
    std::string GetProgressText(float progress) const override { return ProgressText::OfCount(progress, 4); }
};

// Members are built in the order they are declared, so the application exists before the scene
// objects, and the mode before the overlay in which the toast is found. Keep that order.
struct HUDTrackChallengeToastTest : testing::Test {
    Application application;
    FourFlips flips;
    CareerMode& mode = SceneObject::Create("mode").Add<CareerMode>();
    HUDTrackChallengeToast& toast =
        *CareerOverlay::Add(mode).challenges->FindInChildren<HUDTrackChallengeToast>(true);

    // Every state but "Away" counts as there, even if the toast is still moving in or out.
    bool isThere() const { return toast.animator->currentState() != "Away"; }
    /// "check", "cross", or how far one has come.
    std::string mark() const {
        // The check mark is asked for first and the cross second; with none of the three nodes
        // active the mark is empty.
        if (toast.checkmarkNode->isActive()) return "check";
        if (toast.failedNode->isActive()) return "cross";
        return toast.openNode->isActive() ? toast.progressText->text : "";
    }
};

}  // namespace

TEST_F(HUDTrackChallengeToastTest, ComesWhenSomethingHappensAndGoesAfterAQuietSecond) {
    toast.Init(flips, mode, false);
    application.RunFor(5);
    EXPECT_TRUE(isThere()) << "before the start one has time to read";
    toast.StartRace();
    // The toast must outlast 0.4 seconds after the start and be gone at 0.6.
    application.RunFor(0.4);
    EXPECT_TRUE(isThere());
    application.RunFor(0.2);
    EXPECT_FALSE(isThere());

    flips.currentProgress = 0.5f;
    application.RunFor(1);
    EXPECT_TRUE(isThere());
    EXPECT_EQ(mark(), "2/4");
    // Seen 1 second after the progress changed and gone at 1.4.
    application.RunFor(0.4);
    EXPECT_FALSE(isThere());

    flips.hasFailed = true;
    application.RunFor(0.1);
    EXPECT_TRUE(isThere()) << "the player wants to know";
    EXPECT_EQ(mark(), "cross");

    // Completion is tried after a large step from 0 and a small one from 0.95. Both must leave the
    // check mark up at 0.9 seconds and the toast gone at 1.6.
    for (const float before : {0.f, 0.95f}) {
        flips.Reset();
        // Stored and current progress get the same value, so the new race starts without a
        // difference between them.
        flips.storedProgress = flips.currentProgress = before;
        toast.Init(flips, mode, false);
        toast.StartRace();
        application.RunFor(3);
        flips.storedProgress = flips.currentProgress = 1;
        flips.isCompleted = true;
        application.RunFor(0.9);
        EXPECT_TRUE(isThere()) << "with a last step from " << before;
        EXPECT_EQ(mark(), "check");
        application.RunFor(0.7);
        EXPECT_FALSE(isThere());
    }
}

TEST_F(HUDTrackChallengeToastTest, ADoneChallengeCountsOnlyForWhoWins) {
    struct Case {
        bool isBoss, isSaved;
        int place;
        const char* mark;
    };
    // Third place is enough in a common race and fourth is not, while against a boss second place
    // is already too low. A challenge saved earlier keeps its check mark even in fourth place.
    const Case cases[] = {{false, false, 3, "check"},
                          {false, false, 4, ""},
                          {false, true, 4, "check"},
                          {true, false, 1, "check"},
                          {true, false, 2, ""}};
    for (const Case& race : cases) {
        SCOPED_TRACE(race.place);
        auto& saved = UserDataManager::Get<Missions>().data.completedTrackChallenges;
        // The saved list outlives a round of the loop, so it is emptied before the next case.
        saved.clear();
        if (race.isSaved) saved.push_back(flips.id);
        mode.isBoss = race.isBoss;
        // A case is either saved or completed in this race, not both, so the saved one must get
        // its check mark from the list alone.
        flips.isCompleted = !race.isSaved;
        toast.Init(flips, mode, false);
        toast.SetCurrentPlayerPosition(race.place);
        application.RunFrame();
        EXPECT_EQ(mark(), race.mark);
    }
}
