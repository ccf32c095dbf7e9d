/*
 * Fills the debug popup with rows that are bound to live values of the game. Open runs the Add
 * functions one after another; each reads the present value for its row and hands over a callback
 * that writes a change back, in many cases straight through a reference. Those targets therefore
 * have to outlive the rows. Bike values are only collected while the popup is open and reach the
 * racing player through ApplyBike when it closes. Rows that lead to other screens go through
 * AddWay, which closes the popup first.
 */
#include "game/developer/DeveloperSettings.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/data/Enum.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "engine/ui/RichText.h"
#include "game/backend/Challenge.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/career/CareerRaces.h"
#include "game/developer/CustomizeMenu.h"
#include "game/developer/CustomizePrototype.h"
#include "game/developer/DebugAdsPopup.h"
#include "game/developer/DebugSettingsPopup.h"
#include "game/developer/DebugTracksPopup.h"
#include "game/developer/RiderCustomizeMenu.h"
#include "game/developer/TestTrackMode.h"
#include "game/developer/scenes/HiResScreenShots.h"
#include "game/economy/BikePart.h"
#include "game/economy/CareerManager.h"
#include "game/foundation/BuildInfo.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/missions/challenges/TrackChallenge.h"
#include "game/race/BikeOverride.h"
#include "game/race/EngineAudio.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDDebugInfo.h"
#include "game/services/AdsManager.h"
#include "game/services/Audio.h"
#include "game/services/GameABTests.h"
#include "game/services/ZarvoLogger.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/store/MainMenuRewardedAdButton.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

namespace {

/// One of the server's, whose tracks can be raced on.
struct Pack {
    std::string id = "zone1";
};
// Written by the text row in AddWays and read when the row below it is clicked, so the id typed
// last is the one that is opened.
PerRun<Pack> pack;

template <class T>
std::vector<std::string> NamesOf() {
    // Callers cast the index of a name straight to T or back. That works only while the values of
    // T count up from 0 without gaps, in the order of ValuesOf.
    std::vector<std::string> names;
    for (const T value : ValuesOf<T>()) names.emplace_back(NameOf(value));
    return names;
}

/// Gives a flag or a number the value of its row.
auto Into(auto& target) {
    // The callback keeps a reference, so the target must live as long as the row. The value's type
    // is left open, which lets the same function serve flags, whole numbers, fractions and the
    // pack's id.
    return [&target](auto value) { target = value; };
}

void AddRace(DebugSettingsList& list) {
    GameMode::DebugSettings& race = GameMode::debug();
    // An empty optional is shown as 0, and 0 is turned back into an empty one, so 0 is never
    // stored as a number of racers. A 3 is stored as 3.
    list.AddInteger(
        "RACE", "Racers (0: as usual)", 0, 8, race.numberOfPlayers.value_or(0),
        [&race](int value) { race.numberOfPlayers = value ? std::optional(value) : std::nullopt; });
    std::vector<std::string> environments = NamesOf<LevelEnvironmentType>();
    // The extra entry at the front moves each environment up by one. The environment with the
    // value 2 is shown at index 3, and choosing index 3 stores 3 - 1 = 2. Index 0 empties the
    // optional.
    environments.insert(environments.begin(), "Each level's own");
    list.AddAlternative("RACE", "Environment", environments,
                        race.environment ? static_cast<int>(*race.environment) + 1 : 0, [&race](int index) {
                            race.environment =
                                index ? std::optional(static_cast<LevelEnvironmentType>(index - 1))
                                      : std::nullopt;
                        });
    list.AddBoolean("RACE", "Hide the racers' names", race.hidePlayerNames, Into(race.hidePlayerNames));
    list.AddBoolean("RACE", "Look on in place of racing", race.watchRace, Into(race.watchRace));
    list.AddFloat("RACE", "Time of every race, in seconds (cheats)", 0, 120, race.winRaceTime,
                  Into(race.winRaceTime));
    list.AddInteger("RACE", "Finish after so many metres (cheats)", 0, 500, race.earlyFinishLinePosition,
                    Into(race.earlyFinishLinePosition));
    // This value belongs to the player's saved settings, so writing it is not enough: it has to be
    // saved as well. The HUD is told last, when the new value is in place.
    list.AddBoolean("RACE", "See-through buttons", UserDataManager::Get<Settings>().data.transparentHud,
                    [](bool isOn) {
                        auto& settings = UserDataManager::Get<Settings>();
                        settings.data.transparentHud = isOn;
                        settings.Save();
                        HUD::UpdateTransparency();
                    });
    list.AddBoolean("RACE", "Show values and forces", *HUDDebugInfo::shouldShow,
                    Into(*HUDDebugInfo::shouldShow));
}

void AddBike(DebugSettingsList& list) {
    BikeOverride& bike = Service<BikeOverride>();
    list.AddBoolean("BIKE", "Ride by these values (no times are kept)", bike.isOn, Into(bike.isOn));
    // The rows count in thousandths, as they take whole numbers: 0.5 is shown as 500, and 750 is
    // stored as 0.75. The range of 0 to 2000 thus covers 0 to 2. Further decimals are cut off for
    // display, but the attribute keeps them until its row is changed. The inner callback refers to
    // the attribute in the service and not to anything local, so it may outlive this function.
    const auto add = [&](const std::string& name, double& attribute) {
        list.AddInteger("BIKE", name, 0, 2000, static_cast<int>(attribute * 1000),
                        [&attribute](int value) { attribute = value / 1000.0; });
    };
    add("Speed", bike.attributes.speed);
    add("Acceleration", bike.attributes.acceleration);
    add("Traction", bike.attributes.traction);
    add("Weight", bike.attributes.weight);
    add("Handling", bike.attributes.handling);
    list.AddBoolean("BIKE", "Placeholders for meshes that are missing",
                    *BikePart::useWonkyPlaceholderBikeMeshes, Into(*BikePart::useWonkyPlaceholderBikeMeshes));
}

// Whoever is racing feels the change at once.
void ApplyBike() {
    // Open sets this as the popup's onClose. While the override is off it leaves the physics as
    // they are, including values that an earlier close has put there.
    const BikeOverride& bike = Service<BikeOverride>();
    if (!bike.isOn) return;
    ForEachInScenes<Player>([&](Player& player) {
        // Other racers are passed over, and so is a player who has no physics at the moment.
        if (player.isPlayersOwn() && player.physics) player.physics->SetBikePartAttributes(bike.attributes);
    });
}

void AddProgress(DebugSettingsList& list) {
    CareerManager::DebugSettings& career = CareerManager::debug();
    list.AddBoolean("CAREER AND VERSUS", "Open all tracks", career.unlockAllTracks,
                    Into(career.unlockAllTracks));
    list.AddBoolean("CAREER AND VERSUS", "Open all zones", career.unlockAllZones,
                    Into(career.unlockAllZones));
    // There is no flag behind this row: it is on whenever a start function is set. Switching it
    // off stores an empty function, which equals nullptr, so the row shows as off the next time.
    list.AddBoolean("CAREER AND VERSUS", "Test rides in place of career races",
                    CareerManager::debugStartRace() != nullptr, [](bool isOn) {
                        CareerManager::debugStartRace() =
                            isOn ? TestTrackMode::StartCareerTrack : CareerManager::StartFunction();
                    });
    list.AddBoolean("CAREER AND VERSUS", "Show where challenges are to be done",
                    *TrackChallenge::enableChallengeDebugTools,
                    Into(*TrackChallenge::enableChallengeDebugTools));
    list.AddInteger("CAREER AND VERSUS", "Seconds of a match (0: as usual; cheats)", 0, 600,
                    *Challenge::debugChallengeSeconds, Into(*Challenge::debugChallengeSeconds));
    list.AddInteger("CAREER AND VERSUS", "Seconds of the first match (0: as usual; cheats)", 0, 600,
                    *Challenge::debugTutorialChallengeSeconds,
                    Into(*Challenge::debugTutorialChallengeSeconds));
    // Here index and version are the same number, as no entry is put in front of the names.
    list.AddAlternative(
        "CAREER AND VERSUS", "Tutorials", NamesOf<OnboardingVersion>(),
        static_cast<int>(GameABTests::onboarding.debugOverrideVersion()), [](int index) {
            GameABTests::onboarding.SetDebugOverrideVersion(static_cast<OnboardingVersion>(index));
        });
}

/// Opens another screen in the place of the settings.
void AddWay(DebugSettingsList& list, const std::string& category, const std::string& name,
            std::function<void()> open) {
    // The popup to close is looked up at the click and has to go before open() runs. Some ways
    // open a popup of their own, as the list of tracks does, and that one could then be the
    // current one.
    list.AddAction(category, name, [open = std::move(open)] {
        if (Popup<>* popup = Popup<>::current()) popup->Close();
        open();
    });
}

void AddWays(DebugSettingsList& list) {
    // The checks go from the narrowest case to the widest. In the rider's menu there are no ways
    // at all, during a race there is only the outfit, and without a race or a menu there are none
    // again. The full set is for menus outside a race.
    if (dynamic_cast<RiderCustomizeMenu*>(Menu<>::current())) return;  // a race may wait for it
    if (const Ref<GameMode> race = FindInScenes<GameMode>()) {
        // The race can end while the settings are open, so the reference is tested again at the
        // click.
        AddWay(list, "DESIGN", "What the rider wears", [race] {
            if (race) RiderCustomizeMenu::OpenOver(*race);
        });
        return;
    }
    if (!Menu<>::current()) return;
    AddWay(list, "DESIGN", "What the rider wears", [] { RiderCustomizeMenu::Open(); });
    AddWay(list, "DESIGN", "New outfits", [] { CustomizeMenu::Open(); });
    AddWay(list, "DESIGN", "New colours for the bike", [] { CustomizePrototype::Open(); });
    list.AddText("TRACKS", "Pack of the server", pack->id, Into(pack->id));
    AddWay(list, "TRACKS", "Race on one of its tracks", [] { DebugTracksPopup::Open()->Init(pack->id); });
}

void AddPictures(DebugSettingsList& list) {
    auto& settings = UserDataManager::Get<Settings>();
    // Naming the field by a pointer to member lets three rows share one callback. The field is
    // written first, then the graphics are updated from the data, and saving comes last so that it
    // includes whatever the update changed there.
    const auto save = [&settings](int Settings::*detail) {
        return [&settings, detail](int value) {
            settings.data.*detail = value;
            settings.data.UpdateGraphicsQuality();
            settings.Save();
        };
    };
    // The index is stored as it is, so the order of these names is part of the saved data. A new
    // name in the middle would shift the meaning of the numbers after it.
    list.AddAlternative("PICTURES", "Quality",
                        {"Saves the battery", "As the machine can", "Finest", "Custom"},
                        settings.data.graphicsQuality, save(&Settings::graphicsQuality));
    list.AddInteger("PICTURES", "Custom: racers (0: finest)", 0, 3, settings.data.graphicsBikeQuality,
                    save(&Settings::graphicsBikeQuality));
    list.AddInteger("PICTURES", "Custom: grass and pebbles", 0, 1, settings.data.graphicsTrackDetails,
                    save(&Settings::graphicsTrackDetails));
}

void AddServices(DebugSettingsList& list) {
    // These actions do without AddWay, so none of them closes the settings first.
    list.AddAction("POSTERS", "When the next one comes", [] { DebugAdsPopup::Open(); });
    list.AddAction("POSTERS", "Show a poster", [] { Service<AdsManager>().DebugShowInterstitial(); });
    list.AddAction("POSTERS", "Show a poster with a reward",
                   [] { Service<AdsManager>().DebugShowRewarded(); });
    list.AddAction("POSTERS", "A minute more since the last one",
                   [] { Service<AdsManager>().DebugAddTimeSinceLastSeenAd(60); });
    list.AddBoolean("POSTERS", "Show how many bags for posters are left",
                    *MainMenuRewardedAdButton::debugShowsText,
                    Into(*MainMenuRewardedAdButton::debugShowsText));
    list.AddAction("POSTERS", "All bags for posters again", MainMenuRewardedAdButton::Reset);
    list.AddAction("LOG", "Keep the logs of the next ten runs", ZarvoLogger::Enable);
    list.AddAction("LOG", "Show the kept logs", ZarvoLogger::SendLogs);
    list.AddAction("LOG", "Errors tell where they come from",
                   [] { Log::SetStackTrace(LogType::Error, true); });
}

constexpr int usualPhotoSize = 1000;  // pixels

// Returns without waiting for the photo. The promise ends in one of two popups: one with the file
// and its folder, or one with the reason of the failure.
void Photograph(HiResScreenShots::Subject subject, int side, int size) {
    const auto taken = HiResScreenShots::TakePhoto(subject, side, size);
    taken.Done([](const std::string& file) {
        const std::string folder = GamePaths::savePath().unsafePath();
        AlertPopup::ShowNonLocalized(AlertPopup::Type::Ok, "CLICK", file + "\nImages saved at: " + folder);
    });
    taken.Fail([](const Failure& failure) { GenericErrorPopup::Open()->Init("NO PHOTO", failure.message); });
}

void AddPhotos(DebugSettingsList& list) {
    // The slider's own callback has nothing to do, because the rows below read its value when they
    // are clicked. They refer to the slider itself, so it has to stay in the list as long as they
    // do.
    const Slider& size = list.AddInteger("PHOTOS", "Width in pixels", 100, 4000, usualPhotoSize, [](int) {});
    using enum HiResScreenShots::Subject;
    // Makes six rows, three sides for each of the two subjects. Names count from 1 and the sides
    // from 0: "The bike, side 1" photographs side 0.
    for (const auto& [subject, name] :
         {std::pair(Bike, "The bike, side "), std::pair(Rider, "The rider, side ")})
        for (int side = 0; side < 3; ++side)
            list.AddAction("PHOTOS", name + std::to_string(side + 1), [&size, subject, side] {
                Photograph(subject, side, static_cast<int>(size.value()));
            });
}

// The engine goes on by itself, from a recording to the next.
void AddEngine(DebugSettingsList& list, EngineAudio& engine) {
    using State = EngineAudio::EngineState;
    // Moves the engine to the listener before each sound, so that it is heard from no distance
    // wherever the listener is by then.
    const auto play = [&engine](State state) {
        engine.object().transform.SetPosition(Service<AudioOutput>().listenerPosition);
        engine.Play(state);
    };
    list.AddAction("ENGINE SOUND", "Under load", [&engine, play] {
        // A second click under load changes nothing, while slowing down is played anew with each
        // click.
        if (engine.engineState() != State::Load) play(State::Load);
    });
    // Plays one recording by its name through Audio and leaves the state of the engine alone.
    list.AddAction("ENGINE SOUND", "Once", [] { Service<Audio>().PlayMixerSound("load_high"); });
    list.AddAction("ENGINE SOUND", "Slowing down", [play] { play(State::Decelerate); });
    list.AddAction("ENGINE SOUND", "Off", [&engine] { engine.StopSound(); });
}

}  // namespace

void DeveloperSettings::Open() {
    DebugSettingsPopup& popup = *DebugSettingsPopup::Open();
    // Only the build number goes through Literal, which keeps it from being read as markup.
    popup.titleLabel->text = "BUILD " + RichText::Literal(BuildInfo::buildNumber());
    AddRace(*popup.list);
    AddBike(*popup.list);
    AddProgress(*popup.list);
    AddPhotos(*popup.list);
    AddWays(*popup.list);
    AddEngine(*popup.list, *popup.engine);
    AddPictures(*popup.list);
    AddServices(*popup.list);
    // Runs once at the end instead of with each move of a slider; until then the rows write only
    // to the BikeOverride.
    popup.onClose = ApplyBike;
}
