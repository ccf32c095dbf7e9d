/*
 * Fills a list entry with a track's data and opens or races that track on a click. Init sets each
 * text and both forms of the layout, so an entry can be given another track; the clicks need the
 * meta it stores.
 */
#include "game/tracks/UserTracksTrackListEntry.h"

#include "engine/data/Culture.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserName.h"
#include "game/foundation/NumberUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/tracks/TrackInfoPopup.h"
#include "game/tracks/UserTrackMode.h"

using namespace Engine;

ENGINE_TYPE(UserTracksTrackListEntry)

void UserTracksTrackListEntry::Init(std::shared_ptr<LevelMeta> level, bool showsBuilder,
                                    std::function<void()> whenDeleted) {
    meta = std::move(level);
    onDeleteTrack = std::move(whenDeleted);
    constexpr float aboveBuilder = 10;
    // The entry needs a TrackRow to be found on its object, as the result is used unchecked.
    TrackRow& row = *object().Find<TrackRow>();
    row.ShowTrack(meta->name, meta->environment, meta->environmentVariation);
    // The name moves up by 10 to make room for the builder's line, and back to 0 without it.
    row.nameRoom->shift.y = showsBuilder ? aboveBuilder : 0;
    builderName->object().SetActive(showsBuilder);
    const User builder{.userId = meta->creatorId, .username = meta->creatorName};
    builderName->text =
        Localisation::Text("Menus/MyTracksMenu/Builder", {{"NAME", RichText::Literal(NameOf(builder))}});
    published->text = meta->uploaded.ToText(Culture::Current().shortDate);
    attempts->text = Localisation::Text(
        "Menus/MyTracksMenu/World", {{"ATTEMPTS", Utils::NumberUtil::FormatNumber(meta->globalAttempts)}});
}

void UserTracksTrackListEntry::OnClickInfo() {
    TrackInfoPopup::Open()->Init(meta, onDeleteTrack);
}

void UserTracksTrackListEntry::OnClickPlay() {
    // Comes before the start, which hands only the id on to the loading.
    meta->Cache();
    UserTrackMode::StartRace(meta);
}
