#include "game/backend/records/Settings.h"

#include "engine/core/Device.h"
#include "engine/data/Service.h"
#include "engine/draw/QualityChooser.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Settings>();

void Settings::OnLoad() {
    const auto stored = controlsLayouts.find(Engine::DeviceModel());
    if (stored != controlsLayouts.end()) controlsCurrentLayout = stored->second;
}

void Settings::BeforeSave() {
    controlsLayouts[Engine::DeviceModel()] = controlsCurrentLayout;
}

void Settings::UpdateGraphicsQuality() {
    if (graphicsQuality < BatterySave || graphicsQuality > Best) return;
    graphicsBikeQuality = graphicsQuality == Best ? 0 : graphicsQuality == Medium ? 2 : 3;
    graphicsParticleQuality = graphicsQuality == Best ? 3 : graphicsQuality == Medium ? 2 : 0;
    graphicsTrackDetails = graphicsQuality == BatterySave ? 0 : 1;
    graphicsColorCorrection = graphicsQuality != BatterySave;
    graphicsFXAA = graphicsQuality == Best;
    // Between the finest pictures and the quickest the game looks for itself what the device can do.
    const std::optional<size_t> steps[] = {Engine::QualityChooser::steps.size() - 1, std::nullopt, 0};
    Engine::Service<Engine::QualityChooser>().Fix(steps[graphicsQuality]);
}

}  // namespace ZarvoNet::Qrux::UserData
