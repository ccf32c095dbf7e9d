#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Template.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Ribbon.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/career/CareerBossButton.h"
#include "game/career/CareerBuyZonePopup.h"
#include "game/career/CareerZoneButton.h"
#include "game/menus/Menu.h"

#include <map>

/// The map of the career: the tracks of a zone along its road, the boss at the end of it, and all zones
/// below.
class CareerMenu : public Menu<CareerMenu> {
public:
    static constexpr int shownZones = 8;  ///< with those that are still to come

    std::vector<Engine::Ref<Engine::Picture>> maps;
    Engine::Ref<Engine::SceneObject> loadingScreen, tracksScreen, errorScreen;  ///< one of them shows
    Engine::Ref<Engine::Ribbon> road;  ///< as far as the player has come
    Engine::Ref<Engine::SceneObject> trackButtonRoot, zoneButtonRoot;
    Engine::Ref<Engine::ScrollView> zoneRow;
    std::shared_ptr<Engine::Template> trackButtonTemplate, zoneButtonTemplate;
    Engine::Ref<CareerBossButton> bossButton;
    Engine::Ref<CareerBuyZonePopup> buyZonePopup;
    Engine::Ref<Engine::SceneObject> raceButton;  ///< to the track, or the zone, that comes next
    Engine::Ref<Engine::LocalisedText> nextLabel;
    Engine::Ref<Engine::Text> nextTrackLabel;

    /// Shows a zone, and asks the server for its tracks.
    void Init(int zoneNumber);
    void UpdateAllButtonStates();
    int shownZone() const { return currentZoneNumber; }
    CareerZoneButton& zoneButton(int zone) const { return *zoneButtons[static_cast<size_t>(zone - 1)]; }

    // What opens a zone: all tracks of the one before it, a level, and money.
    static bool HasCompletedEnoughToUnlockZone(int zoneNumber);
    static bool HasLevelEnoughToUnlockZone(int zoneNumber);
    static bool HasSoftCurrencyEnoughToUnlockZone(int zoneNumber);
    static bool HasEnoughToUnlockZone(int zoneNumber);

    std::string localizedTitle() const override;
    bool showsWallet() const override { return true; }
    void BeforeEnter() override;
    void OnFrame() override;
    void OnClickRace();

    ENGINE_DESCRIBE(CareerMenu, (Menu), maps, loadingScreen, tracksScreen, errorScreen, road, trackButtonRoot,
                    zoneButtonRoot, zoneRow, trackButtonTemplate, zoneButtonTemplate, bossButton,
                    buyZonePopup, raceButton, nextLabel, nextTrackLabel, OnClickRace)

private:
    void MakeButtons();
    void ShowScreen(const Engine::SceneObject* screen);
    Engine::Promise<> FetchMetas(int zoneNumber);
    /// The screen for what is known of the zone's tracks.
    void ShowTracks();
    void ShowRoad() const;
    void ShowNextStep();
    void OnClickZone(int zoneNumber);

    std::vector<Engine::Ref<CareerZoneButton>> zoneButtons;
    std::vector<Engine::Ref<CareerTrackButton>> trackButtons;
    int currentZoneNumber = 0;                 ///< 0 until one is chosen
    int revealedZone = 0;                      ///< in the row
    std::map<int, Engine::Promise<>> fetches;  ///< by zone: what the server tells of its tracks
};
