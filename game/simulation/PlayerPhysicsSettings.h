#pragma once

#include "game/simulation/BikePhysicsSettings.h"

/// What the equipped parts give a bike, each from 0 to 1.
struct BikePartAttributes {
    double speed = 0;
    double acceleration = 0;
    double traction = 0;
    double weight = 0;
    double handling = 0;
};

/// How much each attribute of the parts counts for each side of how a bike rides. The weights of a side add
/// up to 1.
struct AttributeToPhysicsMap {
    struct InfluenceFromPartAttribute {
        double speed = 0;
        double acceleration = 0;
        double traction = 0;
        double weight = 0;
        double handling = 0;
        ENGINE_DESCRIBE(InfluenceFromPartAttribute, (), speed, acceleration, traction, weight, handling)
    };

    InfluenceFromPartAttribute topSpeedInfluence{.speed = 1};
    InfluenceFromPartAttribute accelerationInfluence{.acceleration = 0.8, .weight = 0.2};
    InfluenceFromPartAttribute tractionInfluence{.acceleration = 0.2, .traction = 0.8};
    InfluenceFromPartAttribute suspensionInfluence{.weight = 0.2, .handling = 0.8};
    InfluenceFromPartAttribute tiltingInfluence{.weight = 0.3, .handling = 0.7};
    InfluenceFromPartAttribute brakingInfluence{.traction = 0.5, .handling = 0.5};

    static double CalcPhysicsParameters(const BikePartAttributes& attributes,
                                        const InfluenceFromPartAttribute& influence);

    ENGINE_DESCRIBE(AttributeToPhysicsMap, (), topSpeedInfluence, accelerationInfluence, tractionInfluence,
                    suspensionInfluence, tiltingInfluence, brakingInfluence)
};

/// The slowest and the best bike there can be; every other one lies between them.
struct PlayerPhysicsSettings {
    AttributeToPhysicsMap attributeToPhysicsMap;
    BikePhysicsSettings minBikePhysicsSettings;
    BikePhysicsSettings maxBikePhysicsSettings;

    /// How a bike with these parts rides.
    BikePhysicsSettings ForAttributes(const BikePartAttributes& attributes) const;

    ENGINE_DESCRIBE(PlayerPhysicsSettings, (), attributeToPhysicsMap, minBikePhysicsSettings,
                    maxBikePhysicsSettings)
};
