/*
 * Holds the labels for a rider's statistics, which Setup fills for the given user id when the
 * download is done.
 */
#pragma once

#include "engine/ui/Text.h"

#include <string>

/// What a rider has done, in numbers.
class HUDProfilePlayer : public Engine::Component {
public:
    Engine::Ref<Engine::Text> totalAttempts, backflips, frontflips, crashes, timePlayed, distanceTraveled;

    void Setup(const std::string& userId);

    ENGINE_DESCRIBE(HUDProfilePlayer, (Engine::Component), totalAttempts, backflips, frontflips, crashes,
                    timePlayed, distanceTraveled)
};
