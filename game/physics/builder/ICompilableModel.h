#pragma once

#include "engine/core/Component.h"

namespace VerletBuilder {

class BuilderStateMachine;

/// A component on a child of the builder that works with the model: it finds its parts when the model is
/// built and runs before each of its steps.
class ICompilableModel : public Engine::Component {
public:
    virtual void OnCompile(BuilderStateMachine& builder) = 0;
    virtual void Tick(double tpf) = 0;
};

}  // namespace VerletBuilder
