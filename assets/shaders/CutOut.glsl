// A picture with its transparent parts as a texture stores it. Blending has weakened the colours of what one can
// see through.
#include "Picture.glsl"

uniform vec4 _Value;  // 1 when opacity is just a fourth value

#ifndef VERTEX

void main() {
    vec4 code = texture(_MainTex, spot);
    float weakened = mix(max(code.a, 0.001), 1.0, _Value.x);
    shownColour = vec4(decoded(min(code.rgb / weakened, 1.0)), code.a);
}

#endif
