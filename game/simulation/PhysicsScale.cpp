/*
 * Gives the bike's measures in metres, so that callers need not know Bike or its units.
 */
#include "game/simulation/PhysicsScale.h"

#include "game/simulation/Bike.h"

namespace PhysicsScale {

float rearWheelRadius() {
    return ToMetres(Bike::rearWheelRadius);
}

float frontWheelRadius() {
    return ToMetres(Bike::frontWheelRadius);
}

float bikeWidth() {
    return ToMetres(Bike::width());
}

}  // namespace PhysicsScale
