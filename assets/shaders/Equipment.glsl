// What bikes and riders are made of: one texture for everything, whose opacity says how rough a place is.
#pragma sides both
#include "Solid.glsl"

uniform sampler2D _Diffuse;
uniform sampler2D _Normal;  // none leaves surfaces as smooth as their mesh
uniform vec4 _RimColor;     // light of the far sky on edges that turn away

#ifdef VERTEX

void main() { placeSolid(); }

#else

// The normal with what the texture adds to it. Where its axes lie follows from how it is laid onto the screen.
vec3 bumped(vec3 normal) {
    vec3 bump = texture(_Normal, at).xyz * 2.0 - 1.0;
    if (dot(bump, bump) > 2.0) return normal;  // white, so there is none
    vec3 xWay = dFdx(place), yWay = dFdy(place);
    vec2 xAt = dFdx(at), yAt = dFdy(at);
    vec3 beside = cross(yWay, normal), above = cross(normal, xWay);
    vec3 right = beside * xAt.x + above * yAt.x, up = beside * xAt.y + above * yAt.y;
    float size = inversesqrt(max(max(dot(right, right), dot(up, up)), 1e-12));
    return normalize(right * size * bump.x + up * size * bump.y + normal * bump.z);
}

vec3 equipmentLight(vec3 albedo, float rough, float gloss, float metal) {
    vec3 normal = bumped(normalize(gl_FrontFacing ? facing : -facing));
    vec3 light = reflected(albedo, normal, rough, gloss, metal);
    float away = 1.0 - abs(dot(normal, sight()));
    return light + _RimColor.rgb * (0.3 * away * away * away * away) * openSky;
}

#endif
