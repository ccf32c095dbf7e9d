/*
 * Carries the control layout between the map by device model and the current layout, joins two
 * copies of the settings, and spreads a graphics preset over the single details.
 */
#include "game/backend/records/Settings.h"

#include "engine/core/Device.h"
#include "engine/data/Service.h"
#include "engine/draw/QualityChooser.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Settings>();

void Settings::OnLoad() {
    const auto stored = controlsLayouts.find(Engine::DeviceModel());
    // A model without an entry leaves the current layout untouched.
    if (stored != controlsLayouts.end()) controlsCurrentLayout = stored->second;
}

void Settings::BeforeSave() {
    // The current layout is not among the described members, so it reaches the record through this
    // map.
    controlsLayouts[Engine::DeviceModel()] = controlsCurrentLayout;
}

void Settings::Join(const Settings& one, const Settings& other) {
    for (const Settings* side : {&one, &other}) {
        // The first layout found for a device stays: this record's own, then that of one, then
        // that of other.
        for (const auto& [device, layout] : side->controlsLayouts)
            if (!controlsLayouts.contains(device)) controlsLayouts[device] = layout;
        m_hasSeenTutorialFlags |= side->m_hasSeenTutorialFlags;
    }
}

void Settings::UpdateGraphicsQuality() {
    // Custom, and any number outside the presets, ends here and changes nothing.
    if (graphicsQuality < BatterySave || graphicsQuality > Best) return;
    graphicsBikeQuality = graphicsQuality == Best ? 0 : graphicsQuality == Medium ? 2 : 3;
    graphicsParticleQuality = graphicsQuality == Best ? 3 : graphicsQuality == Medium ? 2 : 0;
    graphicsTrackDetails = graphicsQuality == BatterySave ? 0 : 1;
    graphicsColorCorrection = graphicsQuality != BatterySave;
    graphicsFXAA = graphicsQuality == Best;
    Engine::Service<Engine::QualityChooser>().SetFinest(
        graphicsQuality == BatterySave ? Engine::QualityChooser::frugal : 0);
}

}  // namespace ZarvoNet::Qrux::UserData
