#pragma once

#include "engine/data/Template.h"
#include "engine/data/TemplatePlan.h"

namespace Engine {

/// Reads a template and looks up every name in it. The plan is good only when there are no faults.
TemplatePlan ReadTemplate(const std::string& file, std::vector<Template::Fault>& faults);

}  // namespace Engine
