// Dust, confetti and trails: pictures without a body. All sides of them take the same light.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _MainTex;
uniform float _Lit;  // 0 for the colours of the picture, 1 for the light of the scene

#ifdef VERTEX

void main() { placeVertex(); }

#else

void main() {
    vec4 colour = texture(_MainTex, at) * tint;
    vec3 lit = shown(fogged(colour.rgb * (skyLight.rgb + 0.62 * sunLight.rgb), 1.0));
    shownColour = vec4(mix(encoded(colour.rgb), lit, _Lit), colour.a);
}

#endif
