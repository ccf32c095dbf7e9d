// A whole bike. A vertex' colour says more about each place: red is a soft tint, green how much it is metal, blue its
// gloss.
#include "Equipment.glsl"

#ifndef VERTEX

void main() {
    vec4 texel = texture(_Diffuse, at);
    vec3 light = equipmentLight(texel.rgb * tint.r, texel.a, tint.b, tint.g);
    shownColour = vec4(shown(fogged(light, 1.0)), 1.0);
}

#endif
