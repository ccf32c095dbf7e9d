/*
 * Compares the application's UTC clock with days of the current year.
 */
#include "game/foundation/SeasonManager.h"

#include "engine/core/Application.h"

using Engine::DateTime;
using Engine::TimeSpan;

DateTime SeasonManager::now() {
    return Engine::Application::Current().clock.utcNow();
}

bool SeasonManager::isNewYear() {
    // The shift moves 23:55 on 31 December to 0:00 on 1 January, so one date covers the whole
    // window; 4:00 becomes 4:05.
    const DateTime sinceStart = now() + TimeSpan::Minutes(5);
    return sinceStart.dayOfYear() == 1 && sinceStart.timeOfDay() < TimeSpan::Minutes(4 * 60 + 5);
}

bool SeasonManager::IsBetween(int firstMonth, int firstDay, int lastMonth, int lastDay) {
    const DateTime today = now().date();
    return today >= DateTime::FromDate(today.year(), firstMonth, firstDay) &&
           today <= DateTime::FromDate(today.year(), lastMonth, lastDay);
}
