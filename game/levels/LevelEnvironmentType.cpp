#include "game/levels/LevelEnvironmentType.h"

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"

std::shared_ptr<Engine::Template> LevelEnvironmentTypeMethods::LoadLevel(LevelEnvironmentType type) {
    return Engine::Resources::Load<Engine::Template>("Level/" + Engine::NameOf(Safe(type)));
}
