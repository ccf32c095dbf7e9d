// A rider in his gear. What is smoother than any cloth is a lens or a mirror.
#include "Equipment.glsl"

#ifndef VERTEX

void main() {
    vec4 texel = texture(_Diffuse, at);
    float metal = texel.a < 0.2 ? 0.4 : 0.0;
    vec3 light = equipmentLight(texel.rgb * tint.rgb, texel.a, 0.6 * (1.0 - texel.a), metal);
    shownColour = vec4(shown(fogged(light, 1.0)), 1.0);
}

#endif
