// Paints one piece of a rider's gear for his texture: its pattern in two colours, and as opacity how rough it is. All
// values are mixed as their files have them, not as light.
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _Base;
uniform sampler2D _BaseMask;   // red and green: the shares of the two colours
uniform sampler2D _Roughness;  // red: how rough it is; green: its folds, 0.5 where it lies flat
uniform vec4 _PrimaryColor = vec4(1.0);
uniform vec4 _SecondaryColor = vec4(1.0);
// Over it lies a pattern, as far as its colour is opaque.
uniform sampler2D _Pattern;
uniform vec4 _PatternColor = vec4(0.0);
uniform vec4 _PatternPlace = vec4(0.0, 0.0, 1.0, 1.0);  // how far it is moved, and how often it fits
uniform float _PatternRotation;                         // radians
uniform vec4 _PatternWrap;                              // along x and y, see SkinVariation::WrapMode

#ifdef VERTEX

void main() { placeVertex(); }

#else

float wrapped(float x, float mode) {
    if (mode < 0.5) return fract(x);
    if (mode < 1.5) return clamp(x, 0.0, 1.0);
    return mode < 2.5 ? 1.0 - abs(mod(x, 2.0) - 1.0) : clamp(abs(x), 0.0, 1.0);
}

float patternShare() {
    float c = cos(_PatternRotation), s = sin(_PatternRotation);
    vec2 turned = mat2(c, s, -s, c) * (at - 0.5) * _PatternPlace.zw + 0.5 + _PatternPlace.xy;
    return texture(_Pattern, vec2(wrapped(turned.x, _PatternWrap.x), wrapped(turned.y, _PatternWrap.y))).a * _PatternColor.a;
}

void main() {
    vec4 base = texture(_Base, at);
    vec3 mask = encoded(texture(_BaseMask, at).rgb), cloth = encoded(texture(_Roughness, at).rgb);
    vec3 paint = 1.0 + mask.r * (encoded(_PrimaryColor.rgb) - 1.0) + mask.g * (encoded(_SecondaryColor.rgb) - 1.0);
    vec3 code = mix(encoded(base.rgb) * paint, encoded(_PatternColor.rgb), patternShare()) * 2.0 * cloth.g;
    shownColour = vec4(decoded(min(code, 1.0)), cloth.r * base.a);
}

#endif
