// Colours as they are, without light and fog. What is not opaque lets the rest shine through.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma sides both
#include "Scene.glsl"

uniform vec4 _Color = vec4(1.0);
uniform sampler2D _MainTex;

#ifdef VERTEX

void main() { placeVertex(); }

#else

void main() {
    vec4 light = texture(_MainTex, at) * _Color * tint;
    shownColour = vec4(encoded(light.rgb), light.a);
}

#endif
