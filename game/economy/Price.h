#pragma once

#include "engine/data/Describe.h"

#include <string>

/// What something costs.
struct Price {
    int soft = 0;
    int hard = 0;

    bool isZero() const { return *this == Price(); }
    /// The amount of the one currency that is asked for, the soft one first.
    std::string ToString() const;
    /// For rich text: "Free", or each amount behind the picture of its currency.
    std::string ToStringWithSprites() const;

    bool operator==(const Price&) const = default;

    ENGINE_DESCRIBE(Price, (), soft, hard)
};
