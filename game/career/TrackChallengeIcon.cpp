/*
 * Chooses a challenge's picture by the kind of icon that the challenge names, and loads it as a
 * texture.
 */
#include "game/career/TrackChallengeIcon.h"

#include "engine/data/PerEnumerator.h"
#include "engine/data/Resources.h"

std::shared_ptr<Engine::Texture> TrackChallengeIcon::PictureOf(const TrackChallenge& challenge) {
    using enum TrackChallenge::Icon;
    static constexpr Engine::PerEnumerator<TrackChallenge::Icon, const char*> files{
        {Airtime, "air-time"},
        {Avoidcrash, "avoid-crash"},
        {Avoiddirt, "avoid-dirt"},
        {Avoidsand, "avoid-sand"},
        {Avoidtracksection, "avoid-section"},
        {Backflip, "backflip"},
        {Error, "warning"},
        {Frontflip, "frontflip"},
        {Frontwheelie, "nose-wheelie"},
        {Leanleft, "lean-back"},
        {Leanright, "lean-forward"},
        {Rearwheelie, "wheelie"},
        {Stayonground, "stay-on-ground"},
        {Trickcombo, "combo"},
        {Wininlessthan, "time"},
    };
    // The table holds bare names, and the folder is put before them here: Airtime becomes
    // "Icons/air-time". A new kind of icon needs a row above and a picture with that name.
    return Engine::Resources::Load<Engine::Texture>(std::string("Icons/") + files[challenge.icon()]);
}
