#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "game/economy/records/Equipment.h"

struct SkinVariation;

/// Dresses the rider on whose object it is: all his gear is one mesh with one texture. It stands in for the
/// pieces of the model.
///
/// New gear appears as a whole when it is complete. When other gear is asked for meanwhile, only the last one
/// appears; the promises of all are resolved.
class RiderEquipment : public Engine::Component {
public:
    using Rider = ZarvoNet::Qrux::UserData::Equipment::Rider;

    enum class Detail {
        Display,  ///< for menus
        Race
    };

    Engine::Promise<> SetEquipment(Rider rider, Detail detail,
                                   Engine::Colour rimColor = Engine::Colour::black);
    /// Shows a single garment in the colours that it comes in.
    Engine::Promise<> SetEquipment(RiderGearDecal decal);
    /// Shows what a designer is working on.
    Engine::Promise<> SetEquipment(const SkinVariation& skin, bool isMale);

    void OnCreate() override;

    ENGINE_DESCRIBE(RiderEquipment, (Engine::Component))

private:
    struct Garment;
    Engine::Promise<> Dress(std::vector<Garment> garments, std::string model, int size,
                            Engine::Colour rimColor);

    Engine::Ref<Engine::SkinnedMeshRenderer> figure;
    int lastRequest = 0;
};
