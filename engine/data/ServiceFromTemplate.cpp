#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"

#include <stdexcept>

namespace Engine {

// It stands apart from Service.cpp, since the server has services and no templates.
SceneObject& Detail::MakeFromTemplate(std::string_view path) {
    const auto source = Resources::Load<Template>(path);
    if (!source) throw std::runtime_error("There is no template " + std::string(path));
    return source->Instantiate();
}

}  // namespace Engine
