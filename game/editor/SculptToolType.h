#pragma once

#include "engine/data/Describe.h"

/// What shapes or paints the selected stretch in the track editor.
enum class SculptToolType { Curve, Scale, Whoops, Draw, Material };
BOOST_DESCRIBE_ENUM(SculptToolType, Curve, Scale, Whoops, Draw, Material)
