#pragma once

#include "engine/core/Promise.h"
#include "game/economy/records/Equipment.h"
#include "game/showroom/StagePicture.h"

/// Shows the first three of a race on a podium, in their own gear. Its rectangle should be 720 high on
/// screens of all shapes: names then fit on the fronts of the podium.
class WinnersPodium : public StagePicture {
public:
    using Rider = ZarvoNet::Qrux::UserData::Equipment::Rider;

    /// From the first place on; who is missing leaves his place free. The winner begins to cheer soon. The
    /// promise is resolved when all are dressed.
    Engine::Promise<> Show(const std::vector<Rider>& riders);

    ENGINE_DESCRIBE(WinnersPodium, (StagePicture))
};
