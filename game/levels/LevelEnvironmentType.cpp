#include "game/levels/LevelEnvironmentType.h"

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"

#include <boost/algorithm/string/predicate.hpp>

LevelEnvironmentType LevelEnvironmentTypeMethods::Parse(std::string_view name) {
    for (const LevelEnvironmentType type : Engine::ValuesOf<LevelEnvironmentType>())
        if (boost::algorithm::iequals(name, Engine::NameOf(type))) return type;
    return LevelEnvironmentType::Quarry;
}

std::shared_ptr<Engine::Template> LevelEnvironmentTypeMethods::LoadLevel(LevelEnvironmentType type) {
    return Engine::Resources::Load<Engine::Template>("Level/" + Engine::NameOf(Safe(type)));
}
