/*
 * Checks what booking a won match leaves in the player's record, first for a lesson and then for
 * an ordinary match. Each round stores a rewarded challenge, builds a match from the record and
 * books it, and record, being a reference, shows the change.
 */
#include "game/backend/UserDataManager.h"
#include "game/economy/records/Versus.h"
#include "game/versus/VersusMatch.h"
#include "game/versus/VersusOutcome.h"
#include "tests/game/economy/EconomyTest.h"

using ZarvoNet::Qrux::UserData::Versus;

namespace {

class VersusOutcomeTest : public EconomyTest {};

}  // namespace

TEST_F(VersusOutcomeTest, TheNextMatchBeginsWithTheTrophiesOfThisOne) {
    const Versus& record = UserDataManager::Get<Versus>().data;
    for (const bool isLesson : {true, false}) {
        Versus::SetChallenge({.challenge = Challenge{.id = isLesson ? "" : "mine",
                                                     .status = Challenge::Status::Rewarded,
                                                     .finishTime = 60,
                                                     .trophiesBeforeChallenge = isLesson ? 0 : 55,
                                                     .trophiesWonOrLost = 10,
                                                     .tierAfterChallenge = isLesson ? 1 : 2,
                                                     .isTutorial = isLesson},
                              .opponentChallenge = Challenge{.id = "theirs", .finishTime = 61}});
        const VersusOutcome outcome =
            VersusOutcome::Book(VersusMatch::FromRecord(Engine::SceneObject::Create("Match")));
        EXPECT_TRUE(outcome.hasWon() && outcome.bag);
        EXPECT_EQ(outcome.report.trophies, isLesson ? 0 : 55);
        // The count comes from the challenge and not from the record: the second round gives 55 +
        // 10 = 65, although the record held 10 after the first. The report keeps the count from
        // before the match.
        EXPECT_EQ(record.trophies, isLesson ? 10 : 65);
        EXPECT_EQ(record.tier, isLesson ? 1 : 2);
    }
}
