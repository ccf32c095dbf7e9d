// Paints one piece of a rider's gear for his texture: its pattern in two colours, and as opacity how rough it is. All
// values are mixed as their files have them, not as light.
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _Base;
uniform sampler2D _BaseMask;   // red and green: the shares of the two colours
uniform sampler2D _Roughness;  // red: how rough it is; green: its folds, 0.5 where it lies flat
uniform vec4 _PrimaryColor = vec4(1.0);
uniform vec4 _SecondaryColor = vec4(1.0);

#ifdef VERTEX

void main() { placeVertex(); }

#else

void main() {
    vec4 base = texture(_Base, at);
    vec3 mask = encoded(texture(_BaseMask, at).rgb), cloth = encoded(texture(_Roughness, at).rgb);
    vec3 paint = 1.0 + mask.r * (encoded(_PrimaryColor.rgb) - 1.0) + mask.g * (encoded(_SecondaryColor.rgb) - 1.0);
    vec3 code = encoded(base.rgb) * paint * 2.0 * cloth.g;
    shownColour = vec4(decoded(min(code, 1.0)), cloth.r * base.a);
}

#endif
