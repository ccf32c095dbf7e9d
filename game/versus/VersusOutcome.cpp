#include "game/versus/VersusOutcome.h"

#include "engine/data/Enum.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/records/Versus.h"
#include "game/missions/MissionManager.h"
#include "game/versus/VersusDeleter.h"

using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::Versus;

namespace {

Versus& record() {
    return UserDataManager::Get<Versus>().data;
}

Analytics::VersusResult MakeReport(const Challenge& mine, const Challenge& theirs) {
    return {.raceCount = UserDataManager::Get<Stats>().data.versusMatchesPlayed,
            .isBot = record().isRacingBot,
            .trophies = mine.trophiesBeforeChallenge,
            .playerRank = mine.tierAfterChallenge,
            .trophyDifference = mine.trophiesBeforeChallenge - theirs.trophiesBeforeChallenge,
            .rankChange = record().tier - mine.tierAfterChallenge,
            .trophiesAdded = mine.trophiesWonOrLost,
            .rewardRarity = "null"};
}

// The next match begins with them, and the bag is for the league that he has reached.
void TakeTrophies(const Challenge& mine) {
    if (mine.status != Challenge::Status::Rewarded) return;
    record().trophies = mine.trophiesAfterChallenge();
    record().tier = mine.tierAfterChallenge;
}

}  // namespace

int VersusOutcome::Compare() {
    return record()
        .currentChallenge.value_or(Challenge())
        .CompareTo(record().currentOpponentChallenge.value_or(Challenge()));
}

VersusOutcome VersusOutcome::Book() {
    VersusOutcome outcome{.comparison = Compare()};
    outcome.report = MakeReport(record().currentChallenge.value_or(Challenge()),
                                record().currentOpponentChallenge.value_or(Challenge()));
    TakeTrophies(record().currentChallenge.value_or(Challenge()));
    if (outcome.hasWon()) {
        // One match brings one bag, also when it ends on two devices of the player.
        const std::string match = record().currentChallengeId;
        outcome.bag = Draw::AlwaysFor(
            match, [] { return LootBoxManager::ReceiveNewVersusLootBox(LootBoxManager::GetLootboxTier()); });
        if (outcome.bag) {
            outcome.bag->id = match;
            LootBoxManager::ReceiveTemporaryLootBox(*outcome.bag);
            outcome.report.rewardRarity = Engine::NameOf(outcome.bag->rarityEnum);
        }
        MissionManager::OnWinVersusRace();
    }
    Drop();
    return outcome;
}

void VersusOutcome::Drop() {
    if (record().isRacingBot)
        VersusDeleter::DeleteBotChallenge(record().currentChallengeId);
    else
        VersusDeleter::DeleteChallenge(record().currentChallengeId, record().currentOpponentChallengeId);
    Versus::ClearChallenge();
}
