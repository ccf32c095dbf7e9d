/*
 * Shows one track of the career as a button and opens its challenges, or tells why it is locked.
 * Init reads the saved progress and sets the slab, the sign and the bars; a first place with all
 * challenges done replaces sign and bars by a trophy.
 */
#include "game/career/CareerTrackButton.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/UserDataManager.h"
#include "game/career/TrackChallengeInfoPopup.h"
#include "game/economy/CareerManager.h"
#include "game/economy/records/Career.h"
#include "game/menus/AlertPopup.h"
#include "game/missions/MissionManager.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;

ENGINE_TYPE(CareerTrackButton)

void CareerTrackButton::Init(int zone, int track) {
    // Both numbers are set first, because isLocked and the methods that show things read them from
    // here.
    zoneNumber = zone;
    trackNumber = track;
    const Career::ZoneProgress& progress = UserDataManager::Get<Career>().data.GetZoneProgress(zone);
    const bool isNext = progress.nextTrack() == track;
    label->text = std::to_string(track);
    slab->look = isLocked() ? Slab::Look::Dark : isNext ? Slab::Look::Go : Slab::Look::Plain;
    const int bestPlacement = progress.GetTrackProgress(track - 1)->bestPlacement;
    ShowSign(bestPlacement, isNext);
    // ShowChallenges has to stand on the left: behind the comparison it would be skipped for any
    // place but the first, and the bars would not be updated.
    const bool isComplete = ShowChallenges(isNext) && bestPlacement == 0;
    trophy->SetActive(isComplete);
    challengeBars->SetActive(!isComplete);
    if (isComplete) sign->object().SetActive(false);
}

bool CareerTrackButton::isLocked() const {
    return !CareerManager::debug().unlockAllTracks &&
           !UserDataManager::Get<Career>().data.GetTrackProgress(zoneNumber, trackNumber - 1)->isUnlocked;
}

void CareerTrackButton::ShowSign(int bestPlacement, bool isNext) {
    constexpr const char* medals[] = {"Icons/medal-gold", "Icons/medal-silver", "Icons/medal-bronze"};
    const bool hasMedal = bestPlacement >= 0 && bestPlacement < 3;
    const char* icon = isLocked() ? "Icons/lock" : hasMedal ? medals[bestPlacement] : "Icons/flag";
    sign->texture = Resources::Load<Texture>(icon);
    sign->colour = hasMedal ? Colour::white : Style::ColourOf(isLocked() ? "haze" : "ink");
    sign->rectangle().SetSize(hasMedal ? Vector2(46, 52) : Vector2(36));
    // The flag is thus seen on the next track alone; an open track without a medal shows no sign.
    sign->object().SetActive(isLocked() || hasMedal || isNext);
}

bool CareerTrackButton::ShowChallenges(bool isNext) {
    const auto* track = MissionManager::careerChallenges().GetTrack(zoneNumber, trackNumber);
    const size_t count = track ? track->challenges.size() : 0;
    const auto completed =
        static_cast<size_t>(MissionManager::CountCompletedChallenges(zoneNumber, trackNumber));
    const Colour open = Style::ColourOf(isLocked() ? "lineOnInk" : isNext ? "sunLip" : "line");
    for (size_t i = 0; i < missionProgressBars.size(); ++i) {
        missionProgressBars[i]->object().SetActive(i < count);
        missionProgressBars[i]->colour = i < completed ? Style::ColourOf("lagoon") : open;
    }
    // With no challenges and none counted, 0 equals 0, so first place is enough for the trophy.
    return completed == count;
}

void CareerTrackButton::OnClick() {
    if (isLocked())
        AlertPopup::ShowNonLocalized(
            AlertPopup::Type::Ok, Localisation::Text("Menus/Main/LockedTitle"),
            Localisation::Text("Menus/Career/LockedTrack", {{"TRACK", std::to_string(trackNumber - 1)}}));
    else
        TrackChallengeInfoPopup::Open()->Init(zoneNumber, trackNumber);
}
