/*
 * Builds a fresh podium stage for each call of Show and dresses its figures with the given riders;
 * the stage goes with the component. Before the first Show there is no stage, and camera gives
 * null.
 */
#include "game/scenes/WinnersPodium.h"

#include "engine/data/Type.h"
#include "game/graphics/RiderEquipment.h"
#include "game/scenes/VictoryRider.h"

using namespace Engine;

ENGINE_TYPE(WinnersPodium)

Promise<> WinnersPodium::Show(const std::vector<Rider>& riders) {
    if (stage) stage->Remove();
    stage = Build("Menu/WinnersPodium");
    std::vector<Promise<>> dressed;
    size_t place = 0;
    stage->ForEach<RiderEquipment>([&](RiderEquipment& rider) {
        // Figures are filled in the order in which ForEach meets them: two riders on three figures
        // hide the third, and surplus riders are left out.
        if (place < riders.size())
            dressed.push_back(rider.SetEquipment(riders[place], RiderEquipment::Detail::Display));
        else
            rider.object().SetActive(false);
        ++place;
    });
    return AllSettled(dressed);
}

void WinnersPodium::OnRemove() {
    if (stage) stage->Remove();
}

Camera* WinnersPodium::camera() {
    return stage ? stage->FindInChildren<Camera>() : nullptr;
}
