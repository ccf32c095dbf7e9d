// A soft picture, along one direction at a time.
#include "Picture.glsl"

uniform vec4 _Value;  // the way from one sample to the next

#ifndef VERTEX

void main() {
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int i = -4; i <= 4; ++i) {
        float weight = exp(-float(i * i) / 6.5);
        sum += texture(_MainTex, spot + _Value.xy * float(i)) * weight;
        weights += weight;
    }
    shownColour = sum / weights;
}

#endif
