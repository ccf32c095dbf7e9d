#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/draw/Model.h"

namespace Engine {

/// Puts the parts of a model below its object when it is created. Objects that a template names like parts
/// become these parts, with the components, children and ids that the template gives them.
class ModelInstance : public Component {
public:
    std::shared_ptr<Model> model;

    void OnCreate() override;

    ENGINE_DESCRIBE(ModelInstance, (Component), model)
};

}  // namespace Engine
