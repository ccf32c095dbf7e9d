#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/ControlLayout.h"
#include "game/backend/IUserData.h"

#include <cstdint>
#include <string>

/// The languages of the interface.
enum class Language : int32_t { English, Swedish };
BOOST_DESCRIBE_ENUM(Language, English, Swedish)

namespace ZarvoNet::Qrux::UserData {

/// How the player likes the game. Volumes are from 0 to 1.
struct Settings : IUserData {
    /// Presets for the graphics.
    enum GraphicsQuality { BatterySave, Medium, Best, Custom };

    Language generalLanguage{};
    bool generalAutoThrottle = false;
    bool generalDisableSound = false;
    bool transparentHud = false;
    int graphicsQuality = Medium;
    // What the preset stands for. A slow machine may draw less.
    int graphicsBikeQuality = 2;  ///< of all racers; 0 is the finest
    int graphicsParticleQuality = 2;
    int graphicsTrackDetails = 1;  ///< 0 leaves out grass and pebbles
    bool graphicsColorCorrection = true;
    bool graphicsFXAA = false;
    int audioMasterVolume = 0;
    float audioMenuMusicVolume = 0.5f;
    float audioRaceMusicVolume = 1;
    int audioEffectsVolume = 0;
    int audioAmbienceVolume = 0;
    Engine::OrderedMap<std::string, ControlLayout> controlsLayouts;  ///< by the model of the device
    int64_t m_hasSeenTutorialFlags = 0;

    ControlLayout controlsCurrentLayout;  ///< of this device

    /// Sets the details that the preset stands for, and how fine pictures may be. Custom leaves all as it is.
    void UpdateGraphicsQuality();

    void OnLoad() override;
    void BeforeSave() override;
    /// The player's choice: the later one counts. Each device keeps its own layout.
    void Join(const Settings& one, const Settings& other);

    ENGINE_DESCRIBE(Settings, (IUserData), generalLanguage, generalAutoThrottle, generalDisableSound,
                    transparentHud, graphicsQuality, graphicsBikeQuality, graphicsParticleQuality,
                    graphicsTrackDetails, graphicsColorCorrection, graphicsFXAA, audioMasterVolume,
                    audioMenuMusicVolume, audioRaceMusicVolume, audioEffectsVolume, audioAmbienceVolume,
                    controlsLayouts, m_hasSeenTutorialFlags)
};

}  // namespace ZarvoNet::Qrux::UserData
