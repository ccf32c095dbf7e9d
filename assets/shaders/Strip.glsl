// A patch of shadow on the ground, dark in its middle.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma sides both
#include "Scene.glsl"

uniform float _Strength = 0.4;

#ifdef VERTEX

void main() { placeVertex(); }

#else

void main() {
    vec2 fromMiddle = at * 2.0 - 1.0;
    float dark = max(1.0 - dot(fromMiddle, fromMiddle), 0.0);
    shownColour = vec4(vec3(0.0), _Strength * dark);
}

#endif
