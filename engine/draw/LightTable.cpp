/*
 * Fills both tables once, when Get is first called, and shares them from then on.
 */
#include "engine/draw/LightTable.h"

#include "engine/math/Colour.h"

#include <cmath>

namespace Engine {

const LightTable& LightTable::Get() {
    static const LightTable table;
    return table;
}

LightTable::LightTable() {
    const auto lightOf = [](float code) { return Colour{code / 255, 0, 0, 1}.ToLinear().r * mostLight; };
    size_t next = 0;
    for (size_t code = 0; code < toLight.size(); ++code) {
        const auto value = static_cast<float>(code);
        toLight[code] = static_cast<uint16_t>(std::lround(lightOf(value)));
        // Light up to halfway to the next code gets this code; 255 takes the rest, so no entry
        // stays unset.
        const auto end = code == 255 ? toCode.size() : static_cast<size_t>(lightOf(value + 0.5f)) + 1;
        while (next < end) toCode[next++] = static_cast<uint8_t>(code);
    }
}

}  // namespace Engine
