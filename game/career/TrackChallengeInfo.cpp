/*
 * Fills one row with a challenge's texts, pay and picture, and switches between its two marks,
 * done and open; the caller decides both pay and state.
 */
#include "game/career/TrackChallengeInfo.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/career/TrackChallengeIcon.h"

ENGINE_TYPE(TrackChallengeInfo)

void TrackChallengeInfo::Show(const TrackChallenge& challenge, bool isDone, const std::string& pay) {
    if (name) name->text = Engine::Localisation::Text(challenge.nameLocalizationKey);
    description->text = challenge.localizedDescription();
    reward->text = pay;
    done->SetActive(isDone);
    open->SetActive(!isDone);
    icon->texture = TrackChallengeIcon::PictureOf(challenge);
}
