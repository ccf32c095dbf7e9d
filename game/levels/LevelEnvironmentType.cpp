/*
 * Finds environments by name and loads what belongs to them. Parse keeps Forest and Egypt apart
 * from Quarry; Safe merges them only when a resource path is made.
 */
#include "game/levels/LevelEnvironmentType.h"

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/predicate.hpp>

LevelEnvironmentType LevelEnvironmentTypeMethods::Parse(std::string_view name) {
    for (const LevelEnvironmentType type : Engine::ValuesOf<LevelEnvironmentType>())
        if (boost::algorithm::iequals(name, Engine::NameOf(type))) return type;
    return LevelEnvironmentType::Quarry;
}

std::shared_ptr<Engine::Template> LevelEnvironmentTypeMethods::LoadLevel(LevelEnvironmentType type) {
    return Engine::Resources::Load<Engine::Template>("Level/" + Engine::NameOf(Safe(type)));
}

std::shared_ptr<Engine::Texture> LevelEnvironmentTypeMethods::LoadPicture(LevelEnvironmentType type,
                                                                          std::string_view variation) {
    // Iceland in the variation evening asks for Worlds/Iceland-evening first and, when that yields
    // nothing, for Worlds/Iceland. Forest asks for Worlds/Quarry.
    const std::string world = "Worlds/" + Engine::NameOf(Safe(type));
    // Whoever publishes a track names its variation, and must not name another file.
    if (boost::algorithm::all(variation, boost::algorithm::is_alpha()))
        if (auto picture = Engine::Resources::Load<Engine::Texture>(world + "-" + std::string(variation)))
            return picture;
    return Engine::Resources::Load<Engine::Texture>(world);
}
