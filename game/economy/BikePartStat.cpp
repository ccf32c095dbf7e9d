/*
 * Answers from a fixed table which stats count for a type of part; types with the same answer
 * share a case.
 */
#include "game/economy/BikePartStat.h"

bool BikePartStatTools::HasStat(BikePartType type, BikePartStat stat) {
    using enum BikePartStat;
    // True when stat equals one of the arguments: for Plastic, Weight gives true and Speed false.
    const auto isOneOf = [stat](auto... stats) { return ((stat == stats) || ...); };
    switch (type) {
        case BikePartType::Engine:
        case BikePartType::Ecu:
            return isOneOf(Speed, Acceleration, Traction);
        case BikePartType::Suspension:
        case BikePartType::Tires:
            return isOneOf(Acceleration, Traction, Handling);
        case BikePartType::HandleBar:
            return isOneOf(Traction, Handling, Weight);
        case BikePartType::Exhaust:
            return isOneOf(Speed, Acceleration, Weight);
        case BikePartType::Wheels:
            return isOneOf(Speed, Handling, Weight);
        case BikePartType::Plastic:
            return isOneOf(Handling, Weight);
    }
    // Reached only by a value that is none of the named types.
    return false;
}
