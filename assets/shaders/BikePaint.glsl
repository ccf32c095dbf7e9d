// Paints one part of a bike for its texture: its own colour, a decal, mud, and as opacity how rough it is.
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _BaseDiffuse;  // its opacity is the share of paint
uniform vec4 _BaseColor = vec4(1.0);
uniform sampler2D _DecalDiffuse;
uniform float _DecalOpaqueness;
uniform vec4 _DecalColor = vec4(1.0);
uniform vec4 _MudColor;  // its opacity says how dirty the part is
uniform sampler2D _Roughness;
uniform float _UseRoughnessTexture;
uniform float _RoughnessFactor = 0.5;

#ifdef VERTEX

void main() { placeVertex(); }

#else

// Random numbers that change smoothly over a plane.
float noise(vec2 spot) {
    vec2 cell = floor(spot), inside = smoothstep(0.0, 1.0, fract(spot));
    vec4 corners = fract(sin(vec4(0.0, 1.0, 57.0, 58.0) + dot(cell, vec2(1.0, 57.0))) * 43758.5453);
    vec2 sides = mix(corners.xz, corners.yw, inside.x);
    return mix(sides.x, sides.y, inside.y);
}

void main() {
    vec4 base = texture(_BaseDiffuse, at), decal = texture(_DecalDiffuse, at);
    vec3 paint = mix(_BaseColor.rgb, _DecalColor.rgb * decal.rgb, decal.a * _DecalOpaqueness);
    vec3 colour = base.rgb * mix(vec3(1.0), paint, base.a);
    float rough = mix(_RoughnessFactor, encoded(texture(_Roughness, at).rgb).r, _UseRoughnessTexture);

    // More mud covers more places, from below, and covers them better.
    float spots = 0.7 * noise(at * 9.0) + 0.3 * noise(at * 31.0) + 0.25 * (1.0 - at.y);
    float mud = smoothstep(1.1 - _MudColor.a, 1.4 - _MudColor.a, spots) * min(_MudColor.a * 2.0, 1.0);
    shownColour = vec4(mix(colour, _MudColor.rgb, mud), mix(rough, 0.9, mud));
}

#endif
