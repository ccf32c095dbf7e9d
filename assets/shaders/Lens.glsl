// The last pass over a picture: a little glow around bright things, and darker corners.
#include "Picture.glsl"

uniform sampler2D _GlowTex;

#ifndef VERTEX

void main() {
    vec4 code = texture(_MainTex, spot);
    vec3 light = toned(untoned(decoded(code.rgb)) + 0.12 * texture(_GlowTex, spot).rgb);
    vec2 fromCentre = spot * 2.0 - 1.0;
    light *= 1.0 - 0.12 * smoothstep(0.5, 2.0, dot(fromCentre, fromCentre));
    shownColour = vec4(encoded(light), code.a);
}

#endif
