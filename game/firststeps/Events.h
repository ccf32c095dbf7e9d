#pragma once

namespace Onboarding {
class Lessons;
}

/// What a new player is told about race events: that a jam is under way, and that he may race there as often
/// as he likes.
namespace Onboarding::Events {

void Begin(Lessons& lessons);

}  // namespace Onboarding::Events
