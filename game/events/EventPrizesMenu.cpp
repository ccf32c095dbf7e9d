/*
 * Shows the prizes of a race event with the player's place, and lets him claim what he has won
 * once the event is over. Init stores the event and DownloadRank asks for his rank; OnRankUpdated
 * keeps it in playerRank, from which labels, rows and claim button follow. A claim first merges
 * the server's record into the one on this device, so that a prize already noted there is not
 * given out again.
 */
#include "game/events/EventPrizesMenu.h"

#include "engine/data/Json.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/PlayerData.h"
#include "game/economy/records/RaceEvents.h"
#include "game/events/EventPrizeUI.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/race/HUDDebugInfo.h"
#include "game/store/ShowStorePurchasePopup.h"

using namespace Engine;
using Utils::TimeUtil::serverTime;
using ZarvoNet::API::Qrux::GetLeaderboardRank;
using ZarvoNet::API::Qrux::GetUserData;
using ZarvoNet::Qrux::UserData::RaceEvents;

ENGINE_TYPE(EventPrizesMenu)

std::string EventPrizesMenu::localizedTitle() const {
    return Localisation::Text("Menus/Events/Prizes");
}

void EventPrizesMenu::Init(std::shared_ptr<const RaceEvent> event) {
    raceEvent = std::move(event);
    eventTitleLabel->text = raceEvent->name;
    const bool isOver = raceEvent->HasEnded(serverTime());
    livePicture->SetActive(!isOver);
    pastPicture->SetActive(isOver);
    debugNode->SetActive(*HUDDebugInfo::shouldShow);
    DownloadRank();
}

void EventPrizesMenu::DownloadRank() {
    // Hidden until the rank is known. After a failure they stay so, and the list shows the error.
    rankNode->SetActive(false);
    noRankLabel->object().SetActive(false);
    claimPrizesNode->SetActive(false);
    list->ShowLoading();
    GetLeaderboardRank::SendRequest(*this, {.boardIds = {raceEvent->GetPrizesBoardId()}})
        .Done(*this,
              [this](const GetLeaderboardRank::Response& answer) {
                  // An answer without ranks counts as 0, which reaches no prize and brings up the
                  // label for having no rank.
                  OnRankUpdated(answer.ranks.empty() ? 0 : answer.ranks.front().rank);
              })
        .Fail(*this, [this](const Failure& failure) { list->ShowError(ErrorUtil::GetUserMessage(failure)); });
}

void EventPrizesMenu::OnRankUpdated(int64_t rank) {
    // Has to be set before the list is shown, since the rows read it while they are filled.
    playerRank = rank;
    playerRankLabel->text = std::to_string(rank);
    rankNode->SetActive(rank > 0);
    noRankLabel->object().SetActive(rank < 1);
    noRankLabel->SetTerm(raceEvent->HasEnded(serverTime()) ? "Menus/Events/NoFinalRank"
                                                           : "Menus/Events/NoRank");
    const auto& prizes = raceEvent->parsedEventPrizes;
    list->Show(static_cast<int>(prizes.size()), [this](CellView& row, int index) {
        static_cast<EventPrizeUI&>(row).Init(raceEvent->parsedEventPrizes[static_cast<size_t>(index)],
                                             playerRank);
    });
    // Goes by the claims known on this device, which may lag behind; OnClickClaim therefore asks
    // the server once more.
    claimPrizesNode->SetActive(!raceEvent->GetPrizesForRank(rank).empty() &&
                               raceEvent->HasEnded(serverTime()) &&
                               !UserDataManager::Get<RaceEvents>().data.HasClaimedPrizes(raceEvent->id));
}

void EventPrizesMenu::OnClickClaim() {
    static const std::string field = "RaceEvents+claimedEventPrizes";
    // The flag holds off a second click while the first is still waiting for its answer, and
    // Finally clears it after success or failure.
    if (isClaimingPrize || !raceEvent->HasEnded(serverTime()) || playerRank < 1) return;
    isClaimingPrize = true;
    GetUserData::SendRequest(*this, {.keys = {field}})
        .Then(*this,
              [this](const GetUserData::Response& answer) {
                  const auto known = answer.fields.find(field);
                  // A missing field means that the server knows of no claims yet, so claiming is
                  // open. A field that is there but empty makes MergeClaims return false, and then
                  // no reward is given.
                  const bool isOpen = known == answer.fields.end() || MergeClaims(known->second);
                  auto& mine = UserDataManager::Get<RaceEvents>();
                  // Must be asked after the merge, which may have brought in a claim for this
                  // event. In that case the merged record is saved and nothing is paid out.
                  if (mine.data.HasClaimedPrizes(raceEvent->id))
                      mine.Save();
                  else if (isOpen)
                      ShowStorePurchasePopup::Open()->Init(RichText::Literal(raceEvent->name),
                                                           RaceEvents::ClaimPrizes(*raceEvent, playerRank));
                  claimPrizesNode->SetActive(false);
              })
        .Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); })
        .Finally(*this, [this] { isClaimingPrize = false; });
}

bool EventPrizesMenu::MergeClaims(const std::string& json) {
    if (json.empty()) return false;
    auto& mine = UserDataManager::Get<RaceEvents>().data.claimedEventPrizes;
    // The server's entry wins where both have one, and claims known here alone stay: 3 and 5 here
    // with 5 and 8 there give 3, 5 and 8.
    for (const auto& [id, claim] : Json::Read<std::decay_t<decltype(mine)>>(json)) mine[id] = claim;
    return true;
}

// --- For developers

void EventPrizesMenu::DebugOnChangeRank(const std::string& rank) {
    OnRankUpdated(StringExt::ToInt(rank));
}

void EventPrizesMenu::DebugOnClickClaim() {
    // Goes past the checks of OnClickClaim and does not ask the server first; the rank may be one
    // typed into DebugOnChangeRank.
    RaceEvents::ClaimPrizes(*raceEvent, playerRank);
    OnRankUpdated(playerRank);
}

void EventPrizesMenu::DebugOnClickForgetClaimedStatus() {
    // Does not save by itself, and a claim that the server still has comes back with the next
    // MergeClaims.
    UserDataManager::Get<RaceEvents>().data.claimedEventPrizes.erase(raceEvent->id);
    OnRankUpdated(playerRank);
}

void EventPrizesMenu::DebugOnClickSaveEventUserData() {
    UserDataManager::Get<RaceEvents>().Save();
}
