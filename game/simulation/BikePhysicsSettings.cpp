/*
 * Blends two records of settings field by field, over the list that ENGINE_DESCRIBE makes in the
 * header. A field missing there would keep its default in the result.
 */
#include "game/simulation/BikePhysicsSettings.h"

#include <boost/describe.hpp>
#include <boost/mp11.hpp>

BikePhysicsSettings BikePhysicsSettings::LerpPhysicsSettings(const BikePhysicsSettings& settings0,
                                                             const BikePhysicsSettings& settings1,
                                                             double interpolator) {
    BikePhysicsSettings result;
    using Fields = boost::describe::describe_members<BikePhysicsSettings, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Fields>([&](auto field) {
        const double from = settings0.*field.pointer;
        // Halfway between 270 and 350 gives 310.
        result.*field.pointer = from + (settings1.*field.pointer - from) * interpolator;
    });
    return result;
}
