/*
 * Shows the player's daily goals as rows, with a countdown to the next reset. UpdateContent brings
 * in new data: it has MissionManager refresh the goals, reads when they end, makes the rows again
 * if their number changed, and fills them from the record. OnFrame moves the countdown once a
 * second and calls it again when the day is over; entering the menu and asking anew for the
 * server's time lead there too.
 */
#include "game/missions/DailyGoalsMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/services/Analytics.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Missions;

ENGINE_TYPE(DailyGoalsMenu)

void DailyGoalsMenu::Init() {
    allowChildMenus = false;
    MakeRows();
    Analytics::EventWithoutParameters("daily_goals_open");
}

std::string DailyGoalsMenu::localizedTitle() const {
    return Localisation::Text("Menus/DailyGoals/Title");
}

void DailyGoalsMenu::BeforeEnter() {
    UpdateContent();
    MissionManager::SetDailyGoalProgressFlag(false);
}

// He has seen what was completed meanwhile.
void DailyGoalsMenu::BeforeLeave() {
    MissionManager::SetDailyGoalProgressFlag(false);
}

DailyGoalEntry* DailyGoalsMenu::Find(const std::function<bool(const DailyGoalEntry&)>& condition) const {
    // The entry belongs to a row, so the pointer is good only until MakeRows runs again.
    const auto found =
        std::ranges::find_if(dailyGoalWidgets, [&](const auto& entry) { return condition(*entry); });
    return found == dailyGoalWidgets.end() ? nullptr : found->get();
}

void DailyGoalsMenu::MakeRows() {
    goalListRoot->RemoveChildren();
    dailyGoalWidgets.clear();
    // Only makes the rows; UpdateContent gives them their goals, matched by index.
    for (size_t i = 0; i < UserDataManager::Get<Missions>().data.dailyGoals.size(); ++i)
        dailyGoalWidgets.emplace_back(*dailyGoalTemplate->Instantiate(&*goalListRoot).Find<DailyGoalEntry>());
}

void DailyGoalsMenu::UpdateContent() {
    // Goals may come and go here, so the date, the notice and the rows must be worked out
    // afterwards.
    MissionManager::RefreshDailyGoals();
    const Missions& missions = UserDataManager::Get<Missions>().data;
    resetDate = MissionManager::GetUniversalDailyGoalExpireTime(missions.receivedDailyMissionsTime);
    UpdateSubtitle();
    nothingYet->SetActive(missions.dailyGoals.empty());
    if (dailyGoalWidgets.size() != missions.dailyGoals.size()) MakeRows();
    for (size_t i = 0; i < dailyGoalWidgets.size(); ++i) dailyGoalWidgets[i]->Init(missions.dailyGoals[i]);
}

void DailyGoalsMenu::UpdateSubtitle() {
    subtitleText->text =
        Utils::TimeUtil::hasServerTime()
            ? Utils::TimeUtil::ToUIString(resetDate - Utils::TimeUtil::serverTime(), -10, true)
            : "--";
}

void DailyGoalsMenu::OnClickTryAgain() {
    GenericActivitySpinnerPopup::Wait(Localisation::Text("General/Loading"), [](Component& listener) {
        return ZarvoNet::API::GetServerTime::SendRequest(listener);
    }).Done(*this, [this] { UpdateContent(); });
}

void DailyGoalsMenu::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    if (now < nextUpdate) return;
    nextUpdate = now + 1;
    // Without the server's time nobody can tell that the day is over, so the goals stay and the
    // subtitle shows dashes.
    if (Utils::TimeUtil::hasServerTime() && Utils::TimeUtil::serverTime() >= resetDate)
        UpdateContent();
    else
        UpdateSubtitle();
}
