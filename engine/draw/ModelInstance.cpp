/*
 * On creation it has its model build the parts; without a model nothing happens.
 */
#include "engine/draw/ModelInstance.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

namespace Engine {

ENGINE_TYPE(ModelInstance)

void ModelInstance::OnCreate() {
    if (model) model->Instantiate(object());
}

}  // namespace Engine
