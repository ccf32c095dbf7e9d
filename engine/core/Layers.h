#pragma once

#include <boost/describe/enum.hpp>

namespace Engine::Layers {

/// What a scene object stands on (SceneObject::layer): it decides which cameras see the object and which
/// bodies it collides with. There may be 32.
enum Layer { Default, Player, TrackStructure, RiderCollision };
BOOST_DESCRIBE_ENUM(Layer, Default, Player, TrackStructure, RiderCollision)

}  // namespace Engine::Layers
