/*
 * Turns a decided match into its consequences: a report, trophies, a bag, the counted win and the
 * number of matches played. Book goes through them in a fixed order and calls Drop last, which
 * lets the match go from the server and from the player's record. The id of the challenge ties the
 * bag and the win to the match, so that booking it on a second device does not pay twice.
 */
#include "game/versus/VersusOutcome.h"

#include "engine/data/Enum.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/Versus.h"
#include "game/missions/MissionManager.h"
#include "game/versus/VersusDeleter.h"
#include "game/versus/VersusMatch.h"

using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::Versus;

namespace {

Versus& record() {
    return UserDataManager::Get<Versus>().data;
}

Analytics::VersusResult MakeReport(const VersusMatch& match) {
    const Challenge &mine = match.challenge, &theirs = match.opponentChallenge;
    return {.raceCount = match.raceCount,
            .isBot = dynamic_cast<const BotMatch*>(&match) != nullptr,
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

// One match brings one bag, and is one win, also when it ends on two devices of the player.
std::optional<LootBoxManager::LootBox> TakeBag(const std::string& match) {
    // The draw depends on the match's id, and the bag carries that id too. A second device thus
    // meets the same bag, and gets nothing if it has been dealt with already.
    auto bag = Draw::AlwaysFor(
        match, [] { return LootBoxManager::ReceiveNewVersusLootBox(LootBoxManager::GetLootboxTier()); });
    if (!bag) return bag;
    bag->id = match;
    if (Engine::Service<Wallet>().WasDone(LootBoxInfo::EndOf(*bag))) return std::nullopt;
    LootBoxManager::ReceiveTemporaryLootBox(*bag);
    return bag;
}

void CountWin(const std::string& match) {
    Wallet& wallet = Engine::Service<Wallet>();
    // The name alone is the mark, so the action is empty: "versus_win_m7" passes once. A match
    // without an id cannot be marked and is counted each time.
    if (!match.empty() && !wallet.Once("versus_win_" + match, [] {})) return;
    MissionManager::OnWinVersusRace();
    wallet.Save();
}

}  // namespace

VersusOutcome VersusOutcome::Book(const VersusMatch& match) {
    VersusOutcome outcome{.comparison = match.challenge.CompareTo(match.opponentChallenge)};
    // The report comes before TakeTrophies, because it reads the old tier from the record: 3
    // before and 4 after give a rankChange of -1. Afterwards it would be 0.
    outcome.report = MakeReport(match);
    TakeTrophies(match.challenge);
    if (outcome.hasWon()) {
        outcome.bag = TakeBag(match.challenge.id);
        if (outcome.bag) outcome.report.rewardRarity = Engine::NameOf(outcome.bag->rarityEnum);
        CountWin(match.challenge.id);
    }
    auto& stats = UserDataManager::Get<Stats>();
    // The number is set and not raised, so booking the same match again leaves it as it is.
    stats.data.versusMatchesPlayed = match.raceCount;
    stats.Save();
    Drop(match);
    return outcome;
}

void VersusOutcome::Drop(const VersusMatch& match) {
    if (dynamic_cast<const BotMatch*>(&match))
        VersusDeleter::DeleteBotChallenge(match.challenge.id);
    else
        VersusDeleter::DeleteChallenge(match.challenge.id, match.opponentChallenge.id);
    // If the record holds another match by now, that one stays.
    if (record().currentChallengeId == match.challenge.id) Versus::ClearChallenge();
}
