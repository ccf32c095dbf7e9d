/*
 * Shows one published track in a popup and runs the player's actions on it, from racing and
 * cloning to deleting and featuring. Init has to come first, because the actions read the meta
 * that it stores. It fills in at once what the meta holds, while the times and the builder's name
 * follow when their answers arrive. Requests that an action sends end in a GenericErrorPopup when
 * they fail. Deletion is the one that does not hang on the popup.
 */
#include "game/tracks/TrackInfoPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserName.h"
#include "game/backend/api/Accounts.h"
#include "game/editor/DuplicateTrackPopup.h"
#include "game/foundation/NumberUtil.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/DraftManager.h"
#include "game/menus/ActionSuccessPopup.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/ProfilePicture.h"
#include "game/tracks/LevelPackPopup.h"
#include "game/tracks/UserTrackMode.h"

using namespace Engine;
using namespace ZarvoNet::API::Qrux;
using Utils::NumberUtil::FormatNumber;

ENGINE_TYPE(TrackInfoPopup)

void TrackInfoPopup::Init(LevelManager::Meta level, std::function<void()> whenDeleted) {
    meta = std::move(level);
    onDeletedTrack = std::move(whenDeleted);
    world->texture = LevelEnvironmentTypeMethods::LoadPicture(meta->environment, meta->environmentVariation);
    trackId->text = "ID: " + meta->id;
    trackName->text = meta->name;
    constexpr float longestName = 820;  // up to the way out
    // The width is measured after the text is set, and is capped: a name 300 wide gets 300, one
    // 1000 wide gets 820.
    trackName->object().FindOrAdd<LayoutElement>().preferred.x =
        std::min(trackName->preferredSize().x, longestName);
    lapCount->text = std::to_string(meta->laps);
    // Exactly 1 takes the singular term; 0 would take the plural.
    lapLabel->SetTerm(meta->laps == 1 ? "Menus/MyTracksMenu/Lap" : "Menus/MyTracksMenu/Laps");
    yourAttempts->text = FormatNumber(meta->playerAttempts);
    globalAttempts->text = FormatNumber(meta->globalAttempts);
    // The times come from the level's replays and not from the meta, so their labels keep their
    // former texts until the level data is there.
    LevelManager::LoadLevelData(*this, meta).Done(*this, [this](const LevelData& data) { ShowTimes(data); });

    const auto& credential = Service<ZarvoNet::GlobalSettings>().credential;
    // Without a credential both isOwn and isModerator are false, so neither the delete button nor
    // the moderators' tools show.
    const bool isOwn = credential && credential->IsMe(meta->creatorId);
    builderPicture->isOpponent = !isOwn;
    builderPicture->LoadAvatar(meta->creatorId);
    GetUser::SendRequest(*this, {.userId = meta->creatorId}).Done(*this, [this](const auto& answer) {
        builderName->text = NameOf(answer.user);
        builderRating->text = FormatNumber(0);
    });
    ShowFavorite(false);

    const bool isModerator = credential && credential->isModerator();
    // Being immortalized takes the button from the builder, but not from a moderator.
    deleteButtonRoot->SetActive((isOwn && !meta->isImmortalized) || isModerator);
    moderatorTools->SetActive(isModerator);
}

void TrackInfoPopup::ShowTimes(const LevelData& level) const {
    // Labels and replays are paired by index up to the shorter list: with three labels and two
    // replays the third label stays as it was.
    for (size_t i = 0; i < std::min(times.size(), level.replays.size()); ++i) {
        times[i]->text = Utils::RaceTimeUtil::FormatTime(std::optional(level.replays[i]->header.finishTime),
                                                         "N/A", "{0}:{1:D2}.{2:D3}");
        times[i]->colour = Brush::ink;
    }
}

void TrackInfoPopup::OnClickRace() {
    UserTrackMode::StartRace(meta);
}

void TrackInfoPopup::OnClickClone() {
    DuplicateTrackPopup::GetTrackName(meta->name).Done(*this, [this](const std::string& name) {
        // Nothing is cloned before the name is given. The spinner, the success message and the
        // error all hang on this one promise.
        const auto copy = Service<DraftManager>().Clone(*this, meta, name);
        GenericActivitySpinnerPopup::Open()->Init(Localisation::Text("General/Cloning"), copy);
        copy.Done(*this, [] { ActionSuccessPopup::Open()->details->SetTerm("Menus/Success/Copied"); });
        copy.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    });
}

// --- Favourites

void TrackInfoPopup::ShowFavorite(bool isAsking) const {
    // The button is locked while the server is asked, so that a second click cannot send another
    // request before the flag is settled.
    favoriteButton->isInteractable = !isAsking;
    favoriteSpinner->SetActive(isAsking);
    favoriteIcon->object().SetActive(!isAsking);
    favoriteIcon->texture = Resources::Load<Texture>(meta->isFavorite ? "Icons/heart-full" : "Icons/heart");
}

void TrackInfoPopup::OnClickToggleFavorite() {
    ShowFavorite(true);
    const MarkFavoriteLevel::Request request{meta->id, !meta->isFavorite};
    const auto mark = MarkFavoriteLevel::SendRequest(*this, request);
    // The flag turns only when the server has agreed. After a failure it is unchanged, and Finally
    // brings back the same heart as before.
    mark.Done(*this, [this] { meta->isFavorite = !meta->isFavorite; });
    mark.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    mark.Finally(*this, [this] { ShowFavorite(false); });
}

// --- Deleting it

void TrackInfoPopup::OnClickDelete() {
    AlertPopup::ShowNonLocalized(AlertPopup::Type::Warning,
                                 Localisation::Text("Menus/MyTracksMenu/DeleteTrackTitle"),
                                 Localisation::Text("Menus/MyTracksMenu/DeleteTrack", {{"NAME", meta->name}}))
        .Done(*this, [this](AlertPopup::Button answer) {
            if (answer != AlertPopup::Button::Yes) return;
            Close();
            // The application's helper listens here in place of the popup, and the spinner follows
            // the promise that Delete returns.
            const auto deletion = Delete(Application::Current().helper(), meta, onDeletedTrack);
            GenericActivitySpinnerPopup::Open()->Init(Localisation::Text("General/Deleting"), deletion);
        });
}

// A coroutine that takes the level and the function by value, so that both stay in its frame while
// it waits for the server.
Promise<> TrackInfoPopup::Delete(Component& listener, LevelManager::Meta level,
                                 std::function<void()> whenDeleted) {
    const auto request = DeletePublishedLevel::SendRequest(listener, {.levelId = level->id});
    try {
        // An answer with isImmortalized does not count as a deletion: the player gets a message,
        // and whenDeleted is not called.
        if ((co_await request).isImmortalized)
            AlertPopup::Show(AlertPopup::Type::Ok, "Menus/MyTracksMenu/DeleteTrackTitle",
                             "Menus/MyTracksMenu/DeleteTrackImmortal");
        else if (whenDeleted)
            whenDeleted();
    } catch (const Rejection& rejection) {
        // The rejection ends here, so the returned promise completes either way and the error is
        // shown only once.
        GenericErrorPopup::Open()->Init(rejection.failure);
    }
}

void TrackInfoPopup::OnClickSwitchedOff() {
    AlertPopup::Show(AlertPopup::Type::Ok, "Menus/MyTracksMenu/SwitchedOffTitle",
                     "Menus/MyTracksMenu/SwitchedOff");
}

// --- For moderators

void TrackInfoPopup::OnClickFeatureTrack() {
    // Runs with the moderator's answer to the question below; without a Yes no request is sent.
    const auto feature = [this](AlertPopup::Button answer) {
        if (answer != AlertPopup::Button::Yes) return;
        const AddFeaturedLevel::Request request{"general", meta->id};
        const auto adding = AddFeaturedLevel::SendRequest(*this, request);
        adding.Done(*this, [] {
            AlertPopup::Show(AlertPopup::Type::Ok, "Menus/MyTracksMenu/FeaturedTitle",
                             "Menus/MyTracksMenu/Featured");
        });
        adding.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    };
    AlertPopup::Show(AlertPopup::Type::YesNo, "Menus/MyTracksMenu/FeatureTitle",
                     "Menus/MyTracksMenu/FeatureQuestion")
        .Done(*this, feature);
}

void TrackInfoPopup::OnClickLevelPack() {
    LevelPackPopup::Open()->Init(meta->id);
}
