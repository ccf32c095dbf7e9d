/*
 * Builds the podium stage and dresses its riders in the order in which the stage lists them; with
 * two riders given, the third figure is hidden and only two promises are awaited.
 */
#include "game/showroom/WinnersPodium.h"

#include "engine/data/Type.h"
#include "game/graphics/RiderEquipment.h"

using namespace Engine;

ENGINE_TYPE(WinnersPodium)

Promise<> WinnersPodium::Show(const std::vector<Rider>& riders) {
    SetStage("Menu/WinnersPodium");
    std::vector<Promise<>> dressed;
    size_t place = 0;
    stage->ForEach<RiderEquipment>([&](RiderEquipment& rider) {
        if (place < riders.size())
            dressed.push_back(rider.SetEquipment(riders[place], RiderEquipment::Detail::Display));
        else
            rider.object().SetActive(false);
        ++place;
    });
    return AllSettled(dressed);
}
