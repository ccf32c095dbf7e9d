// What every solid thing does with the light that falls on it.
#include "Scene.glsl"

#ifdef VERTEX

out vec3 openSky;  // the share of it that a place sees, for each colour

void placeSolid() {
    placeVertex();
    openSky = pow(vec3(max(colour.a, 0.0001)), vec3(0.85, 1.05, 1.10));  // never grey: red closes last
}

#else

in vec3 openSky;

// The sky as something rough mirrors it, at a height from -1 (down) to 1 (up).
vec3 mirroredSky(float height, float rough) {
    float up = height * 0.5 + 0.5;
    float blur = 0.03 + 0.25 * rough;
    vec3 light = mix(groundLight.rgb / max(groundLight.w, 0.001) * 0.35, horizon.rgb,
                     clamp((up - 0.5 + blur) / (blur * 1.6), 0.0, 1.0));
    light = mix(light, middle.rgb, clamp((up - 0.5 - blur * 0.6) / (0.08 + blur * 0.4), 0.0, 1.0));
    return mix(light, zenith.rgb, clamp((up - 0.58 - blur) / (0.37 - blur), 0.0, 1.0));
}

// The sun's highlight for a microscopically rough surface.
float highlight(vec3 normal, vec3 view, float rough) {
    vec3 between = normalize(toSun.xyz + view);
    rough = max(rough, 0.12);
    float spread = rough * rough * rough * rough;
    float facing = max(dot(normal, between), 0.0);
    float toLight = max(dot(normal, toSun.xyz), 0.0);
    float toEye = max(abs(dot(normal, view)), 0.001);
    float narrow = facing * facing * (spread - 1.0) + 1.0;
    float shade = toLight * sqrt(toEye * toEye * (1.0 - spread) + spread) +
                  toEye * sqrt(toLight * toLight * (1.0 - spread) + spread);
    return toLight > 0.0 ? min(spread / (narrow * narrow) * 0.5 / shade * toLight, 4.0) : 0.0;
}

// The light that reaches the camera from a surface.
//   rough    width of the sun's highlight: 0 for a mirror, 1 for chalk
//   gloss    how strongly the sky is mirrored at grazing angles
//   metal    1 mirrors the sky in the surface's own colour from everywhere
vec3 reflected(vec3 albedo, vec3 normal, float rough, float gloss, float metal) {
    vec3 view = -sight();
    vec3 soft = mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5) * openSky;
    vec3 sun = sunLight.rgb * sunlit(normal);
    vec3 light = albedo * (1.0 - 0.75 * metal) * (soft + sun * max(dot(normal, toSun.xyz), 0.0));
    float away = 1.0 - abs(dot(normal, view));
    float rim = gloss * (0.04 + away * away * away);
    light += mirroredSky(reflect(-view, normal).y, rough) * mix(vec3(rim), albedo * 0.9, metal) * openSky;
#ifndef FAR
    light += sun * highlight(normal, view, rough) * mix(vec3(1.0), albedo, metal) * mix(0.04 + 0.22 * gloss, 0.6, metal);
#endif
    return light;
}

#endif
