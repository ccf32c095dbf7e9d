#pragma once

class EventCard;

/// What a new player is told about race events: that a jam is under way, and that he may race there as often
/// as he likes. The screens call these at their moments; what has been said stands in his record.
namespace Onboarding::Events {

void OnShowJamEventCard(EventCard& jamEventCard);
void OnEnterJamEvent();
void OnEndRaceResult();
/// He has pressed what leads on: into an event, to the choice of his nation, to the next race or out.
void OnGoOn();

}  // namespace Onboarding::Events
