// The light of a picture that is strong enough to glow, at an eighth of its size.
#include "Picture.glsl"

#ifndef VERTEX

void main() {
    vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
    vec3 glow = vec3(0.0);
    for (int y = -3; y <= 3; y += 2)
        for (int x = -3; x <= 3; x += 2)
            glow += max(untoned(decoded(texture(_MainTex, spot + pixel * vec2(x, y)).rgb)) - 0.75, 0.0);
    shownColour = vec4(glow / 16.0, 1.0);
}

#endif
