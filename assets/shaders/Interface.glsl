// Everything on canvases: pictures, plates and shapes from textures of distances. What the values of a corner mean
// stands in engine/ui/Brush.cpp. Colours are mixed as they are seen, not as light.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _MainTex;
uniform vec4 _Clip;      // left, bottom, right, top
uniform vec4 _ClipFade;  // over which width it fades at the edges

#ifdef VERTEX

out vec4 values;

void main() {
    placeVertex();
    facing = normal;
    values = weights;
}

#else

in vec4 values;

// How many units of a value lie side by side in a pixel.
float perPixel(vec2 value) { return max(length(dFdx(value)), length(dFdy(value))); }

// The distance from the edge of a plate: below 0 inside.
float plateDistance() {
    vec2 corner = abs(at) - facing.xy + facing.z;
    float distance = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - facing.z;
    float cut = values.z;
    if (cut > 0.0) {  // a straight line across the upper right corner, with round ends
        const float roundness = 6.0;
        vec2 beyond = vec2(distance, dot(at - vec2(facing.x, facing.y - 0.8 * cut), normalize(vec2(0.8, 1.0))));
        beyond += roundness;
        distance = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - roundness;
    }
    return distance;
}

void main() {
    vec4 texel = texture(_MainTex, at);
    float unitsPerPixel = perPixel(at);
    float texelsPerPixel = perPixel(at * vec2(textureSize(_MainTex, 0)));
    float share;
    vec3 light = vec3(1.0);
    if (values.w < 0.5) {
        share = texel.a;
        light = encoded(texel.rgb);
    } else if (values.w < 1.5) {
        float distance = plateDistance();
        float line = values.x, blur = values.y;
        if (line > 0.0) distance = abs(distance + line * 0.5) - line * 0.5;
        share = blur > 0.0 ? 1.0 / (1.0 + exp(1.7 * distance / blur)) : clamp(0.5 - distance / unitsPerPixel, 0.0, 1.0);
    } else if (values.w < 2.5) {
        float inside = (texel.r - 0.5) * 2.0 * facing.x + facing.y;
        share = clamp(0.5 + inside / texelsPerPixel, 0.0, 1.0);
    } else {
        share = 1.0;
    }
    vec2 inside = min(localPlace.xy - _Clip.xy, _Clip.zw - localPlace.xy);
    vec2 shown = clamp(inside / max(_ClipFade.xy, vec2(0.001)), 0.0, 1.0);
    shownColour = vec4(light * tint.rgb, tint.a * share * shown.x * shown.y);
}

#endif
