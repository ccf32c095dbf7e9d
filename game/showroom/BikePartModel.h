#pragma once

#include "game/economy/BikePart.h"
#include "game/showroom/StagePicture.h"

/// Shows a bike part that turns.
class BikePartModel : public StagePicture {
public:
    void SetBikePart(BikePart part);
    void Clear();

    void OnFrame() override;

    ENGINE_DESCRIBE(BikePartModel, (StagePicture))
};
