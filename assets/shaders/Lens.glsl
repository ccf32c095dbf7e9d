// The last pass over a picture: a little glow around bright things, and darker corners. Colours on the screen are
// roughly the square roots of their light, which is near enough for both.
#include "Picture.glsl"

uniform sampler2D _GlowTex;

#ifndef VERTEX

void main() {
    vec4 code = texture(_MainTex, spot);
    vec3 glow = 0.12 * texture(_GlowTex, spot).rgb * (1.0 - code.rgb);
    vec2 fromCentre = spot * 2.0 - 1.0;
    float shade = 1.0 - 0.12 * smoothstep(0.5, 2.0, dot(fromCentre, fromCentre));
    shownColour = vec4(sqrt((code.rgb * code.rgb + glow) * shade), code.a);
}

#endif
