/*
 * Lists the racers by place with their times, and builds the list anew when the times in the
 * ranking differ from those last written. Open creates the panel from a template and fills it
 * once; OnFrame then compares the ranking with shownTimes, where 0 stands for a racer who is still
 * on the track. The buttons pass the player's choice on to the mode.
 */
#include "game/play/RaceResult.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/play/PlayMode.h"
#include "game/services/AdsManager.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(RaceResult)

namespace {

constexpr float rowDistance = 80;

}  // namespace

std::string RaceResult::TitleOf(int place) {
    const std::string number = std::to_string(place);
    // Places 1 to 3 have terms of their own: 2 looks up Menus/EndRace/Place2, while 4 takes the
    // common term with PLACE set to 4.
    return place < 4 ? Localisation::Text("Menus/EndRace/Place" + number)
                     : Localisation::Text("Menus/EndRace/Place", {{"PLACE", number}});
}

RaceResult& RaceResult::Open(PlayMode& mode) {
    auto& result = *Resources::Load<Template>("Menus/RaceResult")->Instantiate().Find<RaceResult>();
    result.mode = mode;
    result.nextButton->SetActive(mode.nextRace() != nullptr);
    result.Fill();
    return result;
}

void RaceResult::OnFrame() {
    if (!mode) return;
    const auto& players = mode->ranking();
    const bool isCurrent = std::ranges::equal(players, shownTimes, {}, [](const Player* player) {
        return player->hasCrossedFinishLine ? player->raceTime : 0;
    });
    if (!isCurrent) Fill();
}

void RaceResult::Fill() {
    list->RemoveChildren();
    shownTimes.clear();
    for (const Player* player : mode->ranking()) {
        const bool isOwn = player == mode->currentPlayer();
        // Counted from the times noted so far, so each pass must add exactly one to shownTimes, at
        // its end.
        const int place = static_cast<int>(shownTimes.size()) + 1;
        SceneObject& object = (isOwn ? ownRow : row)->Instantiate(list);
        // Each row lies 80 below the one before: place 1 at 0, place 3 at -160.
        object.Find<Rectangle>()->SetPosition({0, -rowDistance * static_cast<float>(place - 1)});
        const auto write = [&](std::string_view part, const std::string& text) {
            object.FindChild(part)->Find<Text>()->text = text;
        };
        write("Place", std::to_string(place));
        write("Name", player->username);
        write("Time", player->hasCrossedFinishLine
                          ? Utils::RaceTimeUtil::FormatTime(static_cast<double>(player->raceTime))
                          : Localisation::Text("Menus/EndRace/OnTrack"));
        if (isOwn) title->text = TitleOf(place);
        shownTimes.push_back(player->hasCrossedFinishLine ? player->raceTime : 0);
    }
}

void RaceResult::OnClickRestart() {
    if (mode) mode->Restart();
}

void RaceResult::OnClickMenu() {
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] {
        // Runs when the promise is settled; the race may be gone by then, so the mode is tested
        // here and not before.
        if (mode) mode->ExitToMenu();
    });
}

void RaceResult::OnClickNext() {
    // Empty when the mode is gone or offers no further race.
    if (const auto next = mode ? mode->nextRace() : nullptr) next();
}
