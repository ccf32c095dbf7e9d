#include "game/firststeps/Lessons.h"

#include "game/firststeps/Career.h"
#include "game/firststeps/Events.h"
#include "game/firststeps/Versus.h"

// On the main menu the career has the last word.
void Onboarding::Lessons::OnCreate() {
    Versus::Begin(*this);
    Career::Begin(*this);
    Events::Begin(*this);
}
