// What every shader of the scene knows: the camera, the light and the air. All colours are linear light.
#include "Tone.glsl"

layout(std140) uniform Frame {
    mat4 toClip;        // from the world to the picture
    mat4 fromClip;
    mat4 toShadow[2];   // from the world to the shadow maps
    vec4 eye;           // where the camera stands; w is 1 for an orthographic one
    vec4 gaze;          // the direction that it looks in; w is the way before it without fog
    vec4 pictureSize;   // in pixels; z and w are the inverses
    vec4 toSun;         // direction; w is the strength of shadows
    vec4 sunLight;      // colour times strength; w is the strength
    vec4 skyLight;      // soft light from above, in the same way
    vec4 groundLight;   // and from below
    vec4 horizon;       // the visible sky
    vec4 middle;
    vec4 zenith;        // w is the glow around the sun
    vec4 shadowReach;   // for each shadow map the distance at which it ends; z and w are its softness
    vec4 shadowLift;    // and how far above a surface it is read, in metres
};

uniform sampler2D _FogRamp;
uniform float _FogDist_Min;
uniform float _FogDist_Max = 1.0;

#ifdef VERTEX

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec2 uv;

layout(location = 4) in vec4 weights;
layout(location = 5) in uvec4 bones;

uniform mat4 toWorld;
uniform mat3 normalToWorld;

// The bones of a figure take the place of the two.
uniform bool isFigure;
layout(std140) uniform Bones {
    mat4 boneToWorld[64];
};

out vec3 place;
out vec3 facing;
out vec4 tint;
out vec2 at;
out vec3 localPlace;

void placeVertex() {
    vec4 world = toWorld * vec4(position, 1.0);
    facing = normalToWorld * normal;
    if (isFigure) {
        mat4 bent = boneToWorld[bones.x] * weights.x + boneToWorld[bones.y] * weights.y +
                    boneToWorld[bones.z] * weights.z + boneToWorld[bones.w] * weights.w;
        world = bent * vec4(position, 1.0);
        facing = mat3(bent) * normal;
    }
    place = world.xyz;
    tint = colour;
    at = uv;
    localPlace = position;
    gl_Position = toClip * world;
}

#else

in vec3 place;
in vec3 facing;
in vec4 tint;
in vec2 at;
in vec3 localPlace;

uniform highp sampler2DArrayShadow shadowMap;  // near the camera, and farther away

out vec4 shownColour;

// The direction from the eye to what is seen.
vec3 sight() {
    return eye.w > 0.5 ? gaze.xyz : normalize(place - eye.xyz);
}

// Places within a disc. Far away one of them is enough when the machine is slow.
#ifdef FAR
const int reads = 1;
#else
const int reads = 5;
#endif
const vec2 around[5] = vec2[5](vec2(0.0), vec2(0.8, 0.3), vec2(-0.3, 0.8), vec2(-0.8, -0.3), vec2(0.3, -0.8));

// The share of sunlight that reaches a place: 0 in full shadow.
float sunlit(vec3 normal) {
    float away = dot(place - eye.xyz, gaze.xyz);
    if (toSun.w == 0.0 || away > shadowReach.y) return 1.0;
    int map = away < shadowReach.x ? 0 : 1;
    // Else what is read around the place would lie below a surface that leans away from the sun.
    vec3 above = place + normal * (map == 0 ? shadowLift.x : shadowLift.y);
    vec4 spot = toShadow[map] * vec4(above, 1.0);
    float softness = map == 0 ? shadowReach.z : shadowReach.w;
    float lit = 0.0;
    for (int i = 0; i < reads; ++i)
        lit += texture(shadowMap, vec4(spot.xy + around[i] * softness, float(map), spot.z));
    float fade = smoothstep(0.85, 1.0, away / shadowReach.y);
    return 1.0 - toSun.w * (1.0 - lit / float(reads)) * (1.0 - fade);
}

vec3 fogged(vec3 light, float haze) {
    float distance = length(place - eye.xyz) - gaze.w;
    float along = sqrt(clamp((distance - _FogDist_Min) / (_FogDist_Max - _FogDist_Min), 0.0, 1.0));
    vec4 fog = texture(_FogRamp, vec2(0.5, along));
    return mix(light, fog.rgb, fog.a * haze);
}

#endif
