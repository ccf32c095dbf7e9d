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
    Versus::SetChallenge({.challenge = Challenge{.id = "mine",
                                                 .finishTime = 60,
                                                 .trophiesBeforeChallenge = 55,
                                                 .trophiesWonOrLost = 10,
                                                 .tierAfterChallenge = 2},
                          .opponentChallenge = Challenge{.id = "theirs", .finishTime = 61}});
    const VersusOutcome outcome =
        VersusOutcome::Book(VersusMatch::FromRecord(Engine::SceneObject::Create("Match")));
    EXPECT_TRUE(outcome.hasWon() && outcome.bag);
    EXPECT_EQ(outcome.report.trophies, 55);
    EXPECT_EQ(record.trophies, 65);
    EXPECT_EQ(record.tier, 2);
}
