/*
 * Shows the trophy board of one league at a time. Init asks the server for the player's trophies,
 * his league and the floors of the leagues; only that answer builds the tabs and picks the first
 * league. From then on tabs and buttons lead through UpdateLeaderboard, which sets chosenTier,
 * asks for the scores and hands them to ShowScores. Which part of the board is asked for depends
 * on isAroundPlayer and on whether the league is the one in the saved record.
 */
#include "game/versus/VersusLeaderboardMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/records/Versus.h"
#include "game/menus/boards/BoardRow.h"
#include "game/menus/boards/BoardTab.h"

#include <algorithm>
#include <limits>

using namespace Engine;
using namespace ZarvoNet::API::Qrux::Versus;
using ZarvoNet::GlobalSettings;

ENGINE_TYPE(VersusLeaderboardMenu)

namespace {

auto& record() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Versus>();
}

std::string userId() {
    const auto& credential = Service<GlobalSettings>().credential;
    return credential ? credential->userId : "";
}

}  // namespace

std::string VersusLeaderboardMenu::localizedTitle() const {
    return Localisation::Text("Menus/VersusLeaderboard/Title");
}

void VersusLeaderboardMenu::Init() {
    ShowLeagues(false);
    OnClickRetry();
}

void VersusLeaderboardMenu::OnClickRetry() {
    // Once a league is chosen only its scores are asked for again; another answer with floors
    // would add the tabs a second time.
    if (chosenTier > 0) return UpdateLeaderboard(chosenTier);
    list->ShowLoading();
    const auto asked = GetTrophies::SendRequest(*this);
    asked.Done(*this, [this](const GetTrophies::Response& answer) {
        // Written before UpdateLeaderboard, which compares the chosen tier with this record.
        record().data.trophies = answer.trophyCount.trophies;
        record().data.tier = answer.trophyCount.tier;
        record().Save();
        AddTabs(answer.tierTrophiesFloor);
        UpdateLeaderboard(answer.trophyCount.tier);
    });
    asked.Fail(*this,
               [this](const Failure& failure) { list->ShowError(ErrorUtil::GetUserMessage(failure)); });
}

// --- The leagues

void VersusLeaderboardMenu::ShowLeagues(bool areKnown) const {
    for (const Component* part : std::initializer_list<const Component*>{&*column, &*leagueName})
        part->object().parent()->SetActive(areKnown);
}

void VersusLeaderboardMenu::AddTabs(const std::vector<int>& floors) {
    ShowLeagues(true);
    // From the highest down, so a tab's place is maxRank minus its tier: of 10 leagues, 10 stands
    // at 0 and 1 at 9. OnChooseTab turns a place back into a tier the same way.
    for (int tier = VersusRanking::maxRank(); tier > 0; --tier) {
        const auto& ranking = VersusRanking::GetRanking(tier);
        BoardTab& tab = *tabs->Add(*tabTemplate).Find<BoardTab>();
        tab.picture->texture = Resources::Load<Texture>("Badges/" + ranking.badgeAsset);
        tab.label->text = Localisation::Text(ranking.localizationKey);
        // Tiers count from 1, floors from 0. Floors of 0, 100 and 300 give the notes 0-100,
        // 100-300 and 300+, and a fourth league gets a tab but no range.
        const auto index = static_cast<size_t>(tier);
        if (index > floors.size()) continue;  // the server knows fewer leagues
        tab.note->text = std::to_string(floors[index - 1]) +
                         (index < floors.size() ? "-" + std::to_string(floors[index]) : "+");
    }
}

void VersusLeaderboardMenu::OnChooseTab(int tab) {
    UpdateLeaderboard(VersusRanking::maxRank() - tab);
}

void VersusLeaderboardMenu::ShowAround(bool isPlayer) {
    isAroundPlayer = isPlayer;
    UpdateLeaderboard(chosenTier);
}

// The column has its height as soon as it has been shown.
void VersusLeaderboardMenu::OnFrame() {
    // Scrolls once for each newly chosen league, so that he can move the column himself
    // afterwards.
    if (revealedTier == chosenTier || column->farthest().y <= 0) return;
    revealedTier = chosenTier;
    column->Reveal(*tabs->object().children()[static_cast<size_t>(tabs->chosen())]->Find<Rectangle>());
}

// --- The players of one

void VersusLeaderboardMenu::UpdateLeaderboard(int tier) {
    chosenTier = tier;
    tabs->Choose(VersusRanking::maxRank() - tier);
    leagueName->text = Localisation::Text(VersusRanking::GetRanking(tier).localizationKey);
    const bool isOwn = tier == record().data.tier;
    showTopPlayersButton->SetActive(isOwn && isAroundPlayer);
    showYourPositionButton->SetActive(isOwn && !isAroundPlayer);
    list->ShowLoading();
    // His trophies are sent only for his own league and the view around him; otherwise it is -1.
    const auto asked =
        GetVersusLeaderboard::SendRequest(*this, request,
                                          {.tier = tier,
                                           .trophies = isOwn && isAroundPlayer ? record().data.trophies : -1,
                                           .userId = userId()});
    asked.Done(*this, [this](const GetVersusLeaderboard::Response& answer) { ShowScores(answer.scores); });
    asked.Fail(*this,
               [this](const Failure& failure) { list->ShowError(ErrorUtil::GetUserMessage(failure)); });
}

void VersusLeaderboardMenu::Insert(std::vector<Score>& scores, Score player) {
    player.rank = 0;
    // Relies on trophies falling from the top, since it takes the first row with as many or fewer.
    scores.insert(
        std::ranges::find_if(scores, [&](const Score& each) { return each.trophies <= player.trophies; }),
        player);
    // Rows without a place count as last here, so best has a place if any row does. The list holds
    // at least the new player, so there is an element to look at.
    const auto best = std::ranges::min_element(scores, {}, [](const Score& score) {
        return score.rank > 0 ? score.rank : std::numeric_limits<int64_t>::max();
    });
    if (best->rank == 0) return;
    // Trophies 50, 40, 30 with ranks 7, 8, 9 and a player with 40 give ranks 7, 0, 8, 9; best is 7
    // at index 0, so the rows become 7 to 10.
    const int64_t first = best->rank - (best - scores.begin());
    for (size_t i = 0; i < scores.size(); ++i) scores[i].rank = first + static_cast<int64_t>(i);
}

void VersusLeaderboardMenu::ShowScores(std::vector<Score> scores) {
    const std::string own = userId();
    const bool isAround = chosenTier == record().data.tier && isAroundPlayer;
    const auto findPlayer = [&] {
        return std::ranges::find(scores, own, [](const Score& score) { return score.user.userId; });
    };
    // If the answer lacks him, he is added from the saved record, but an empty board stays empty.
    if (isAround && findPlayer() == scores.end() && !scores.empty())
        Insert(scores, {.trophies = record().data.trophies,
                        .user = {.userId = own, .username = Service<GlobalSettings>().playerUsername()}});
    const int ownRow = isAround && !scores.empty() ? static_cast<int>(findPlayer() - scores.begin()) : 0;
    // Read before the call below, whose arguments may be evaluated in any order while one of them
    // moves scores away.
    const int count = static_cast<int>(scores.size());
    list->Show(
        count,
        [scores = std::move(scores)](CellView& row, int index) {
            const Score& score = scores[static_cast<size_t>(index)];
            static_cast<BoardRow&>(row).Show(score.rank, score.user, std::to_string(score.trophies));
        },
        ownRow);
}
