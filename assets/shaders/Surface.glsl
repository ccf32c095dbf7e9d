// Everything solid: bikes, riders, ground, rocks. A vertex' colour tints it; its opacity is the share of the open
// sky that it sees.
#pragma sides both
#include "Scene.glsl"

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

out vec3 shade;

void main() {
    placeVertex();
    shade = pow(vec3(max(colour.a, 0.0001)), vec3(0.85, 1.05, 1.10));  // never grey: red closes last
}

#else

in vec3 shade;

vec3 grain(vec3 normal) {
    vec3 side = max(abs(normal) - 0.3, 0.0);
    side /= side.x + side.y + side.z;
    vec3 spot = localPlace / _GrainSize;
    float value = texture(_GrainTex, spot.zy, -1.0).r * side.x + texture(_GrainTex, spot.xz, -1.0).r * side.y +
                  texture(_GrainTex, spot.xy, -1.0).r * side.z;
    return vec3(mix(1.0, 2.0 * value, _Grain));
}

// The sky as something rough mirrors it, at a height from -1 (down) to 1 (up).
vec3 mirroredSky(float height) {
    float up = height * 0.5 + 0.5;
    float blur = 0.03 + 0.25 * _Rough;
    vec3 light = mix(groundLight.rgb / max(groundLight.w, 0.001) * 0.35, horizon.rgb,
                     clamp((up - 0.5 + blur) / (blur * 1.6), 0.0, 1.0));
    light = mix(light, middle.rgb, clamp((up - 0.5 - blur * 0.6) / (0.08 + blur * 0.4), 0.0, 1.0));
    return mix(light, zenith.rgb, clamp((up - 0.58 - blur) / (0.37 - blur), 0.0, 1.0));
}

// The sun's highlight for a microscopically rough surface.
float highlight(vec3 normal, vec3 view) {
    vec3 between = normalize(toSun.xyz + view);
    float rough = max(_Rough, 0.12);
    float spread = rough * rough * rough * rough;
    float facing = max(dot(normal, between), 0.0);
    float toLight = max(dot(normal, toSun.xyz), 0.0);
    float toEye = max(abs(dot(normal, view)), 0.001);
    float narrow = facing * facing * (spread - 1.0) + 1.0;
    float shade = toLight * sqrt(toEye * toEye * (1.0 - spread) + spread) +
                  toEye * sqrt(toLight * toLight * (1.0 - spread) + spread);
    return toLight > 0.0 ? min(spread / (narrow * narrow) * 0.5 / shade * toLight, 4.0) : 0.0;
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
    vec3 view = -sight();
    vec3 albedo = texture(_MainTex, at).rgb * _Color.rgb * tint.rgb;
    if (_Hue != 0.0) albedo = turned(albedo);
    if (_Grain > 0.0) albedo *= grain(normal);
    if (_Repaint > 0.0) albedo = repainted(albedo);

    vec3 soft = mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5) * shade;
    vec3 sun = sunLight.rgb * sunlit(normal);
    vec3 light = albedo * (1.0 - 0.75 * _Metal) * (soft + sun * max(dot(normal, toSun.xyz), 0.0));
    float away = 1.0 - abs(dot(normal, view));
    float rim = _Gloss * (0.04 + away * away * away);
    light += mirroredSky(reflect(-view, normal).y) * mix(vec3(rim), albedo * 0.9, _Metal) * shade;
    light += sun * highlight(normal, view) * mix(vec3(1.0), albedo, _Metal) * mix(0.04 + 0.22 * _Gloss, 0.6, _Metal);
    light += albedo * _Glow;
    shownColour = vec4(shown(fogged(light, _Haze)), 1.0);
}

#endif
