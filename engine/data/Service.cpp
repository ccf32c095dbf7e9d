#include "engine/data/Service.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"

#include <stdexcept>

namespace Engine {

SceneObject& Detail::MakeFromTemplate(std::string_view path) {
    const auto source = Resources::Load<Template>(path);
    if (!source) throw std::runtime_error("There is no template " + std::string(path));
    return source->Instantiate();
}

SceneObject& Detail::HelperObject() {
    return Application::Current().helper().object();
}

}  // namespace Engine
