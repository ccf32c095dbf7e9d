// A picture with its transparent parts as a texture stores it. Blending has weakened the colours of what one can
// see through.
#include "Picture.glsl"

#ifndef VERTEX

void main() {
    vec4 code = texture(_MainTex, spot);
    shownColour = vec4(decoded(min(code.rgb / max(code.a, 0.001), 1.0)), code.a);
}

#endif
