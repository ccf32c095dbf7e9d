/*
 * Turns the attributes of the equipped parts into the settings a bike rides with. Each side of
 * riding, such as top speed or braking, gets one factor, a weighted sum of the attributes, and
 * this factor places a group of fields between the slowest and the best bike. The groups share no
 * field, so their order does not matter.
 */
#include "game/simulation/PlayerPhysicsSettings.h"

#include <initializer_list>

double AttributeToPhysicsMap::CalcPhysicsParameters(const BikePartAttributes& attributes,
                                                    const InfluenceFromPartAttribute& influence) {
    return influence.speed * attributes.speed + influence.acceleration * attributes.acceleration +
           influence.traction * attributes.traction + influence.weight * attributes.weight +
           influence.handling * attributes.handling;
}

BikePhysicsSettings PlayerPhysicsSettings::ForAttributes(const BikePartAttributes& attributes) const {
    using Settings = BikePhysicsSettings;
    // What no part improves stays as the slowest bike has it.
    Settings result = minBikePhysicsSettings;
    // Blends whole settings but takes over only the listed fields, so that each group follows its
    // own factor. A field that is in no list keeps its minimum, so a new setting has to be added
    // to one of them to improve.
    const auto improve = [&](const AttributeToPhysicsMap::InfluenceFromPartAttribute& influence,
                             std::initializer_list<double Settings::*> fields) {
        const double factor = AttributeToPhysicsMap::CalcPhysicsParameters(attributes, influence);
        const Settings blend =
            Settings::LerpPhysicsSettings(minBikePhysicsSettings, maxBikePhysicsSettings, factor);
        for (const auto field : fields) result.*field = blend.*field;
    };

    const AttributeToPhysicsMap& map = attributeToPhysicsMap;
    // The friction of the front wheel goes with top speed; the traction group holds only that of
    // the rear wheel.
    improve(map.topSpeedInfluence,
            {&Settings::engineMaxVelocity, &Settings::enginePeakVelocity, &Settings::engineMaxVelocityTorque,
             &Settings::leaningBackFactor, &Settings::leaningForwardFactor, &Settings::frontWheelFriction,
             &Settings::frontWheelAngularDamp, &Settings::rearWheelFrictionAtMaxVelocity,
             &Settings::airDragCoefficient, &Settings::noseWheelieRollingResistanceFactor});
    improve(map.accelerationInfluence, {&Settings::engineMinTorque, &Settings::enginePeakTorque,
                                        &Settings::standUpMinSpeed, &Settings::standUpMaxSpeed});
    improve(map.tractionInfluence, {&Settings::rearWheelFriction});
    improve(map.suspensionInfluence,
            {&Settings::frontWheelStiffness, &Settings::rearWheelStiffness, &Settings::rearShockLength,
             &Settings::rearDamping, &Settings::rearStiffness, &Settings::frontForkLength,
             &Settings::frontDamping, &Settings::frontStiffness, &Settings::rearBottomDamping,
             &Settings::rearBottomStiffness, &Settings::rearBottomRestLength, &Settings::frontBottomDamping,
             &Settings::frontBottomStiffness, &Settings::frontBottomRestLength, &Settings::assDamping});
    improve(map.tiltingInfluence,
            {&Settings::tiltStrength, &Settings::maxTiltForce, &Settings::airborneTiltStrength,
             &Settings::airborneMaxTiltForce, &Settings::frontWheelReactiveTorque});
    improve(map.brakingInfluence,
            {&Settings::frontBrakeAmount, &Settings::frontBrakeMinAmount, &Settings::rearBrakeAmount});
    return result;
}
