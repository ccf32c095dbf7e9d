#pragma once

#include "engine/math/Quaternion.h"

namespace QuaternionExt {

/// A turn about the view axis, from right to up.
inline Engine::Quaternion RotateZ(float degrees) {
    return Engine::AngleAxis(degrees, {0, 0, 1});
}

}  // namespace QuaternionExt
