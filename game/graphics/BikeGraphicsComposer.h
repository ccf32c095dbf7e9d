#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "game/economy/BikePart.h"
#include "game/economy/records/Equipment.h"

/// Gives a bike its look: all its parts in one mesh that bends with the objects of the rig, and one texture.
/// So it is drawn at once, however its parts differ. The template "Player/BikeRig" has one.
///
/// A look appears as a whole when it is complete. When another one is asked for meanwhile, only the last one
/// appears; the promises of all are resolved.
class BikeGraphicsComposer : public Engine::Component {
public:
    enum class Detail {
        Display,  ///< for menus: fine meshes with relief
        Icon,     ///< fine meshes alone
        Race
    };

    /// Shows a whole bike. Where it has no part that is known, a simple one stands in.
    Engine::Promise<> Compose(ZarvoNet::Qrux::UserData::Equipment equipment, Detail detail,
                              Engine::Colour rimColor = Engine::Colour::black);
    /// The same with what a designer is working on.
    Engine::Promise<> Compose(std::vector<BikePart> parts);
    /// Shows a single part.
    Engine::Promise<> Compose(BikePart part);

    /// The parts of a bike as its owner shows them.
    static std::vector<BikePart> PartsOf(const ZarvoNet::Qrux::UserData::Equipment& equipment);

    Engine::Vector3 exhaustEnd{0};  ///< on the rig's body: where the smoke comes out

    void OnCreate() override;

    ENGINE_DESCRIBE(BikeGraphicsComposer, (Engine::Component))

private:
    Engine::Promise<> Compose(std::vector<BikePart> parts, bool hasFrame, Detail detail,
                              Engine::Colour rimColor);

    Engine::Ref<Engine::SkinnedMeshRenderer> figure;
    std::vector<glm::mat4> bonePlaces;  ///< from each bone to the bike as it was modelled
    int lastRequest = 0;
};
