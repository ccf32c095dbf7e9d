#pragma once

#include <boost/describe/enum.hpp>

namespace Engine::Layers {

/// What a scene object stands on (SceneObject::layer): it decides which cameras see the object and which
/// bodies it collides with. There may be 32.
enum Layer {
    Default,
    Figure,     ///< people and their machines, once they tumble
    Obstacle,   ///< stands in the way of feelers
    Feeler,     ///< meets nothing but obstacles
    Interface,  ///< seen only by cameras that ask for it: those of the canvases
    Studio      ///< the same for cameras that draw into textures
};
BOOST_DESCRIBE_ENUM(Layer, Default, Figure, Obstacle, Feeler, Interface, Studio)

}  // namespace Engine::Layers
