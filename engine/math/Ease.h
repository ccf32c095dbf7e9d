#pragma once

#include <boost/describe/enum.hpp>

namespace Engine {

/// How a change runs from its start to its end. "In" begins slowly, "Out" ends slowly. Back goes a tenth too
/// far on its slow side, Bounce falls on the end and jumps up again.
enum class Ease {
    Linear,
    SineIn,
    SineOut,
    SineInOut,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuintIn,
    QuintOut,
    QuintInOut,
    ExponentialIn,
    ExponentialOut,
    ExponentialInOut,
    BackIn,
    BackOut,
    BackInOut,
    BounceIn,
    BounceOut,
    BounceInOut
};
BOOST_DESCRIBE_ENUM(Ease, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut,
                    CubicInOut, QuintIn, QuintOut, QuintInOut, ExponentialIn, ExponentialOut,
                    ExponentialInOut, BackIn, BackOut, BackInOut, BounceIn, BounceOut, BounceInOut)

/// The share of the change that is done after a share of its time: from 0 at 0 to 1 at 1.
float Apply(Ease ease, float share);

}  // namespace Engine
