// Everything solid: bikes, riders, ground, rocks. A vertex' colour tints it; its opacity is the share of the open
// sky that it sees.
#pragma sides both
#include "Solid.glsl"

uniform vec4 _Color = vec4(1.0);
uniform sampler2D _MainTex;
uniform float _Rough = 0.6;      // width of the sun's highlight: 0 for a mirror, 1 for chalk
uniform float _Gloss = 0.25;     // how strongly the sky is mirrored at grazing angles
uniform float _Metal;            // 1 mirrors the sky in its own colour from everywhere
uniform float _Glow;             // light of its own
uniform float _Hue;              // turns its colours around the colour circle, once from 0 to 1
uniform float _Repaint;          // the share of its colours that give way to those from _Dark to _Bright
uniform vec4 _Dark;              // what black becomes
uniform vec4 _Bright;            // and what white does
uniform float _Haze = 1.0;       // the share of the fog that it takes
uniform float _Grain;            // strength of the fine texture that lies on it from all sides
uniform float _GrainSize = 1.0;  // metres that one copy of it covers
uniform sampler2D _GrainTex;

#ifdef VERTEX

void main() { placeSolid(); }

#else

vec3 grain(vec3 normal) {
    vec3 side = max(abs(normal) - 0.3, 0.0);
    side /= side.x + side.y + side.z;
    vec3 spot = localPlace / _GrainSize;
    float value = texture(_GrainTex, spot.zy, -1.0).r * side.x + texture(_GrainTex, spot.xz, -1.0).r * side.y +
                  texture(_GrainTex, spot.xy, -1.0).r * side.z;
    return vec3(mix(1.0, 2.0 * value, _Grain));
}

// Turns a colour around the axis of the greys.
vec3 turned(vec3 colour) {
    const vec3 grey = vec3(0.57735);
    float angle = _Hue * 6.28318;
    vec3 other = colour * cos(angle) + cross(grey, colour) * sin(angle) + grey * dot(grey, colour) * (1.0 - cos(angle));
    return max(other, 0.0);
}

// A colour from _Dark to _Bright that is as bright between them as another one between black and white.
vec3 repainted(vec3 colour) {
    // At the edges of far triangles colours can lie outside their range.
    float bright = sqrt(clamp(dot(colour, brightness), 0.0, 1.0));
    vec3 root = mix(sqrt(_Dark.rgb), sqrt(_Bright.rgb), bright);
    return mix(colour, root * root, _Repaint);
}

void main() {
    vec3 normal = normalize(gl_FrontFacing ? facing : -facing);
    vec3 albedo = texture(_MainTex, at).rgb * _Color.rgb * tint.rgb;
    if (_Hue != 0.0) albedo = turned(albedo);
#ifndef FAR
    if (_Grain > 0.0) albedo *= grain(normal);
#endif
    if (_Repaint > 0.0) albedo = repainted(albedo);

    vec3 light = reflected(albedo, normal, _Rough, _Gloss, _Metal);
    light += albedo * _Glow;
    shownColour = vec4(shown(fogged(light, _Haze)), 1.0);
}

#endif
