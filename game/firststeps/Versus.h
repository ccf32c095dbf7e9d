#pragma once

namespace Onboarding {
class Lessons;
}

/// The tutorial of versus and of gear bags, from the invitation on the main menu to the first bag that the
/// player opens.
namespace Onboarding::Versus {

void Begin(Lessons& lessons);

}  // namespace Onboarding::Versus
