/*
 * Fills the card of a race event and leads from it to the event's tracks or prizes. Init has to
 * come first, since the other methods read the event it stores. ShowTime can then be repeated with
 * a later moment, and ShowUnclaimedPrizes also changes where a click leads.
 */
#include "game/events/EventCard.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/account/SelectNationPopup.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"
#include "game/economy/Reward.h"
#include "game/events/EventPrizesMenu.h"
#include "game/events/EventTracksMenu.h"
#include "game/events/EventsMenu.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/DownloadAssets.h"

using namespace Engine;

ENGINE_TYPE(EventCard)

void EventCard::Init(std::shared_ptr<RaceEvent> event, const DateTime& now) {
    shownEvent = std::move(event);
    title->text = shownEvent->name;
    constexpr int secondsPerMinute = 60;
    // Whole minutes, rounded down but at least 1: 90 seconds and 45 seconds both give 1.
    rules->text = Localisation::Text(
        shownEvent->isJamEvent() ? "Menus/Events/JamRules" : "Menus/Events/Rules",
        {{"MINUTES", std::to_string(std::max(shownEvent->sessionSeconds / secondsPerMinute, 1))}});
    const auto prizes = shownEvent->GetPrizesForRank(1);
    // The parent is switched, so that what surrounds the text disappears along with it.
    firstPrize->object().parent()->SetActive(!prizes.empty());
    if (!prizes.empty()) firstPrize->text = CreateReward(prizes.front()).ToStringWithSprites();
    ShowTime(now);
}

void EventCard::ShowTime(const DateTime& now) {
    using namespace Utils::TimeUtil;
    constexpr int smallerLetters = -10;
    const DateTime start = shownEvent->startDateTime(), end = shownEvent->endDateTime();
    // The start belongs to the running event and the end does not: at exactly the end it is over.
    const bool isUpcoming = now < start, isOver = now >= end;
    if (isUpcoming)
        timer->text = Localisation::Text("Menus/Events/StartsIn",
                                         {{"TIME", ToUIString(start - now, smallerLetters, true)}});
    else if (isOver)
        timer->text = Localisation::Text("Menus/Events/EndedOn", {{"DATE", ToUIDate(ToLocalTimeZone(end))}});
    else
        timer->text = Localisation::Text("Menus/Events/EndsIn",
                                         {{"TIME", ToUIString(end - now, smallerLetters, true)}});
    // An event that is over can still be opened.
    openButton->isInteractable = !isUpcoming;
    upcomingView->SetActive(isUpcoming);
    pastView->SetActive(isOver);
    liveView->SetActive(!isUpcoming && !isOver);
}

void EventCard::ShowUnclaimedPrizes() {
    SetHighlighted(true);
    unclaimedPrizesTag->SetActive(true);
    // Init shows this parent again when there are prizes, so this method has to be called after
    // it.
    firstPrize->object().parent()->SetActive(false);  // its place
}

void EventCard::OnClickOpen() {
    using ZarvoNet::Qrux::UserData::Profile;
    if (!UserDataManager::Get<Profile>().data.nation()) {
        // The click is repeated once the popup continues. The card may be gone by then, hence the
        // check.
        SelectNationPopup::Open()->onContinue = [card = Ref(*this)] {
            if (card) card->OnClickOpen();
        };
        return;
    }
    if (auto* menu = object().FindInParents<EventsMenu>()) menu->openedEvent = shownEvent->id;
    DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main).Done(*this, [this] {
        // Read when the download is done and not at the click, so a tag set in the meantime
        // counts.
        if (unclaimedPrizesTag->isActiveItself())
            EventPrizesMenu::Open()->Init(shownEvent);
        else
            EventTracksMenu::Open()->Init(shownEvent);
    });
}
