#include "game/career/TrackChallengeInfo.h"

#include "engine/data/Type.h"
#include "game/career/TrackChallengeIcon.h"

ENGINE_TYPE(TrackChallengeInfo)

void TrackChallengeInfo::Show(const TrackChallenge& challenge, bool isDone, const std::string& pay) {
    description->text = challenge.localizedDescription();
    reward->text = pay;
    done->SetActive(isDone);
    open->SetActive(!isDone);
    icon->texture = TrackChallengeIcon::PictureOf(challenge);
}
