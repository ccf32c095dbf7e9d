/*
 * Runs the career map: one zone's tracks and road, the step that comes next, and the row of all
 * zones. Init is the way into a zone: it sets the current zone, starts or reuses the fetch of its
 * tracks, and draws at once what is known. When the fetch ends, the same drawing runs again,
 * provided the zone is still the current one. Drawing reads the cached level metas and the career
 * record, so it can be repeated at will once Init has run.
 */
#include "game/career/CareerMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/UserDataManager.h"
#include "game/career/CareerRaces.h"
#include "game/economy/CareerManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/levels/LevelManager.h"
#include "game/menus/AlertPopup.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/store/ShowStoreOffersPopup.h"

#include <algorithm>

using namespace Engine;
using CareerManager::currentMaxZoneNumber;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::PlayerProgression;

ENGINE_TYPE(CareerMenu)

namespace {

const Career& career() {
    return UserDataManager::Get<Career>().data;
}

constexpr int columns = 4;

// On the road, which runs to and fro upwards: from the upper left corner of the map.
Vector2 PlaceOf(int track) {
    // Odd rows run backwards, so that the road goes on right above the place where the row before
    // ended. Track 4 is in column 3 of row 0 and track 5 in column 3 of row 1. Track 6 has row 1
    // and along 1, hence column 2, and lies at (540, -316).
    const int row = (track - 1) / columns, along = (track - 1) % columns;
    const int column = row % 2 == 0 ? along : columns - 1 - along;
    return Vector2(148, -452) + Vector2(196 * column, 136 * row);
}

}  // namespace

std::string CareerMenu::localizedTitle() const {
    return Localisation::Text("Zone_" + std::to_string(currentZoneNumber));
}

void CareerMenu::BeforeEnter() {
    // Makes OnFrame bring the current zone into view again on every entry.
    revealedZone = 0;
    // Returns to the zone seen last; the first time, to the last one unlocked.
    Init(currentZoneNumber > 0 ? currentZoneNumber : career().lastUnlockedZone());
    Service<AdsManager>().autoRequest = true;
}

void CareerMenu::OnFrame() {
    ShowStoreOffersPopup::ShowNewOffers();
    // The row has its length as soon as it has been shown.
    if (revealedZone == currentZoneNumber || zoneRow->farthest().x <= 0) return;
    // Noted so that the row is moved once for each zone shown, and the player can then scroll it
    // freely.
    revealedZone = currentZoneNumber;
    zoneRow->Reveal(*zoneButton(currentZoneNumber).object().Find<Rectangle>());
}

void CareerMenu::MakeButtons() {
    for (int zone = 1; zone <= shownZones; ++zone) {
        auto& button = *zoneButtonTemplate->Instantiate(&*zoneButtonRoot).Find<CareerZoneButton>();
        // The zone is captured by value, since the loop variable is gone by the time of a click.
        button.onClickZone.Add(*this, [this, zone] { OnClickZone(zone); });
        zoneButtons.emplace_back(button);
    }
    // The boss has a button of its own, so the list ends before his track. Track 1 is at index 0.
    for (int track = 1; track < CareerManager::bossTrackNumber; ++track) {
        SceneObject& button = trackButtonTemplate->Instantiate(&*trackButtonRoot);
        button.Find<Rectangle>()->SetPosition(PlaceOf(track));
        trackButtons.emplace_back(*button.Find<CareerTrackButton>());
    }
}

void CareerMenu::Init(int zoneNumber) {
    // The buttons are made once, on the first Init, and then reused for every zone.
    if (zoneButtons.empty()) MakeButtons();
    // Has to stand before the assignment below, or no change of zone would be noticed.
    if (zoneNumber != currentZoneNumber) Analytics::CareerMenu(zoneNumber);
    currentZoneNumber = zoneNumber;
    buyZonePopup->Hide();
    Resources::LoadSoon<Texture>("Maps/zone" + std::to_string(zoneNumber))
        .Done(*this, [this, zoneNumber](const std::shared_ptr<Texture>& picture) {
            // A map that loads late must not cover that of the zone chosen since.
            if (zoneNumber != currentZoneNumber) return;
            for (Picture* map : maps) map->texture = picture;
        });
    // A fetch that is pending or has succeeded is used again. Only a rejected one is replaced, so
    // choosing the zone once more tries again.
    const auto fetch = fetches.find(zoneNumber);
    if (fetch == fetches.end() || fetch->second.isRejected())
        fetches.insert_or_assign(zoneNumber, FetchMetas(zoneNumber));
    // The fetch must be in the map by now, because ShowTracks looks it up with at(), which throws
    // for a missing zone.
    UpdateAllButtonStates();
    // An answer for a zone that he has left in the meantime changes nothing that is seen.
    fetches.at(zoneNumber).Finally(*this, [this, zoneNumber] {
        // Runs after a failure too, so that the loading screen can give way to the error screen.
        if (zoneNumber == currentZoneNumber) UpdateAllButtonStates();
    });
}

Promise<> CareerMenu::FetchMetas(int zoneNumber) {
    // The ids come first, as the metas are loaded by them. A failure in either step rejects the
    // promise that Init keeps.
    const auto ids = co_await CareerManager::DownloadLevelPackAndInitializeZoneProgress(*this, zoneNumber);
    co_await LevelManager::LoadLevelMetas(*this, ids);
}

void CareerMenu::UpdateAllButtonStates() {
    // Zones count from 1 and the list from 0, so button i shows zone i + 1.
    for (int i = 0; i < shownZones; ++i)
        zoneButtons[static_cast<size_t>(i)]->Show(i + 1, i + 1 == currentZoneNumber,
                                                  HasEnoughToUnlockZone(i + 1));
    ShowTracks();
}

void CareerMenu::ShowTracks() {
    bool hasTrack = false;
    for (int track = 1; track <= CareerManager::numTracksPerZone; ++track) {
        CareerTrackButton& button =
            CareerManager::IsBossTrack(track) ? *bossButton : *trackButtons[static_cast<size_t>(track - 1)];
        const std::string id = CareerManager::GetCachedTrackId(currentZoneNumber, track);
        const bool isKnown = LevelManager::GetCachedLevelMeta(id) != nullptr;
        hasTrack |= isKnown;
        // A track without a cached meta is hidden, and its Init is left out.
        button.object().SetActive(isKnown);
        if (isKnown) button.Init(currentZoneNumber, track);
    }
    const bool isPending = fetches.at(currentZoneNumber).isPending();
    // Known tracks take precedence over the state of the fetch: they show while it is pending and
    // even after it has failed. Only without any track does the choice fall between loading and
    // error.
    ShowScreen(hasTrack ? tracksScreen : isPending ? loadingScreen : errorScreen);
    if (!hasTrack) return;
    ShowRoad();
    ShowNextStep();
}

void CareerMenu::ShowScreen(const SceneObject* screen) {
    for (SceneObject* each : {loadingScreen.get(), tracksScreen.get(), errorScreen.get()})
        each->SetActive(each == screen);
}

// Between two rows it turns beyond their ends.
void CareerMenu::ShowRoad() const {
    constexpr Vector2 below(0, -22), boss(1064, -202);
    auto& points = road->points;
    points.clear();
    const auto& zone = career().GetZoneProgress(currentZoneNumber);
    for (int track = 1; track <= CareerManager::bossTrackNumber; ++track) {
        // Progress counts from 0, tracks from 1. The road ends before the first locked track, even
        // if a later one were open.
        if (!zone.GetTrackProgress(track - 1)->isUnlocked) break;
        const Vector2 place = CareerManager::IsBossTrack(track) ? boss : PlaceOf(track) + below;
        // Equal x means that the road climbs to the next row. From track 4 at (736, -474) to track
        // 5 at (736, -338) it passes (764, -474), (808, -406) and (764, -338). This first turn
        // bows to the right, a later one to the left.
        if (!points.empty() && points.back().x == place.x) {
            const float side = track == columns + 1 ? 1.f : -1.f;
            const Vector2 before = points.back();
            points.push_back(before + Vector2(28 * side, 0));
            points.push_back((before + place) / 2.f + Vector2(72 * side, 0));
            points.push_back(place + Vector2(28 * side, 0));
        }
        points.push_back(place);
    }
}

// Behind the boss comes the next zone.
void CareerMenu::ShowNextStep() {
    const int track = career().GetZoneProgress(currentZoneNumber).nextTrack();
    nextLabel->SetTerm(track > 0 ? "Menus/Main/Race" : "Menus/Career/NextZone");
    // No track is left to race here, so the button leads to the following zone and hides when the
    // current zone is the last one available.
    if (track == 0) {
        raceButton->SetActive(currentZoneNumber < currentMaxZoneNumber);
        nextTrackLabel->text = Localisation::Text("Zone_" + std::to_string(currentZoneNumber + 1));
        return;
    }
    const auto meta =
        LevelManager::GetCachedLevelMeta(CareerManager::GetCachedTrackId(currentZoneNumber, track));
    // Without its meta the track has no name to show yet. The redrawing after the fetch brings the
    // button back once the meta is known.
    raceButton->SetActive(meta != nullptr);
    if (!meta) return;
    nextTrackLabel->text = CareerManager::IsBossTrack(track)
                               ? meta->name
                               : Localisation::Text("Menus/Career/Track",
                                                    {{"TRACK", std::to_string(track)}, {"NAME", meta->name}});
}

void CareerMenu::OnClickRace() {
    // Asks for the same next track as ShowNextStep, so that the click does what the label says.
    const int track = career().GetZoneProgress(currentZoneNumber).nextTrack();
    if (track > 0) {
        CareerManager::StartRace(currentZoneNumber, track);
        return;
    }
    // Scrolls the zone's button into view first, since the popup that may open stands over it.
    zoneRow->Reveal(*zoneButton(currentZoneNumber + 1).object().Find<Rectangle>());
    OnClickZone(currentZoneNumber + 1);
}

// --- Zones

void CareerMenu::OnClickZone(int zoneNumber) {
    // Shown zones may go beyond those available; a click on such a one gets just a message.
    if (zoneNumber > currentMaxZoneNumber) {
        AlertPopup::ShowNonLocalized(
            AlertPopup::Type::Ok,
            Localisation::Text("Menus/Career/Zone", {{"ZONE", std::to_string(zoneNumber)}}),
            Localisation::Text("Menus/Career/ZoneLater"));
    } else if (career().GetZoneProgress(zoneNumber).isUnlocked()) {
        // Also taken for the zone already shown, which repeats a failed fetch.
        Init(zoneNumber);
    } else if (buyZonePopup->isShowing()) {
        // While the popup is open, a click on any closed zone that is available only closes it.
        // Another click opens it for the zone clicked.
        buyZonePopup->Hide();
    } else {
        buyZonePopup->Show(zoneNumber, *zoneButtons[static_cast<size_t>(zoneNumber - 1)], *this);
    }
}

bool CareerMenu::HasCompletedEnoughToUnlockZone(int zoneNumber) {
    // Zone 1 has none before it, and the test keeps zone 0 from being looked up.
    return zoneNumber == 1 || career().GetZoneProgress(zoneNumber - 1).tracksLeftToComplete() == 0;
}

bool CareerMenu::HasLevelEnoughToUnlockZone(int zoneNumber) {
    return UserDataManager::Get<PlayerProgression>().data.level >=
           CareerManager::GetRequiredLevel(zoneNumber);
}

bool CareerMenu::HasSoftCurrencyEnoughToUnlockZone(int zoneNumber) {
    return Service<Wallet>().CanAfford({.soft = CareerManager::GetRequiredSoftCurrency(zoneNumber)});
}

bool CareerMenu::HasEnoughToUnlockZone(int zoneNumber) {
    // The limit is tested first, so that zones still to come are turned down before their
    // requirements are looked up. Whether the zone is already owned is not asked here; the popup
    // does that itself.
    return zoneNumber <= currentMaxZoneNumber && HasCompletedEnoughToUnlockZone(zoneNumber) &&
           HasLevelEnoughToUnlockZone(zoneNumber) && HasSoftCurrencyEnoughToUnlockZone(zoneNumber);
}
