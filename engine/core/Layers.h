#pragma once

#include <boost/describe/enum.hpp>

namespace Engine::Layers {

/// What a scene object stands on (SceneObject::layer): it decides which cameras see the object and which
/// bodies it collides with. There may be 32.
enum Layer {
    Default,
    Player,
    TrackStructure,
    RiderCollision,  ///< meets nothing but track structures
    Interface        ///< seen only by cameras that ask for it: those of the canvases
};
BOOST_DESCRIBE_ENUM(Layer, Default, Player, TrackStructure, RiderCollision, Interface)

}  // namespace Engine::Layers
