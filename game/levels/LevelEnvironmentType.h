#pragma once

#include "engine/data/Template.h"
#include "engine/draw/Texture.h"

#include <boost/describe/enum.hpp>

enum class LevelEnvironmentType { Quarry, Forest, Egypt, Iceland };
BOOST_DESCRIBE_ENUM(LevelEnvironmentType, Quarry, Forest, Egypt, Iceland)

namespace LevelEnvironmentTypeMethods {

/// The environment that a level is shown in: Forest and Egypt look like Quarry.
inline LevelEnvironmentType Safe(LevelEnvironmentType type) {
    return type == LevelEnvironmentType::Iceland ? type : LevelEnvironmentType::Quarry;
}

/// The environment of a name in any case; Quarry when there is none of that name.
LevelEnvironmentType Parse(std::string_view name);

/// The template of a Level with all that belongs to its environment.
std::shared_ptr<Engine::Template> LoadLevel(LevelEnvironmentType type);

/// What it looks like in a variation, see LevelMeta::environmentVariation. Without one of its own that is the
/// first one, as in a race.
std::shared_ptr<Engine::Texture> LoadPicture(LevelEnvironmentType type, std::string_view variation);

}  // namespace LevelEnvironmentTypeMethods
