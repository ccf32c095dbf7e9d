// Lines of a width in pixels. Each corner knows the other end of its line (as normal), and its side and the width
// (as texture coordinates).
#pragma queue 4000
#pragma blend alpha
#pragma depth off
#pragma sides both
#include "Scene.glsl"

#ifdef VERTEX

void main() {
    vec4 here = toClip * toWorld * vec4(position, 1.0);
    vec4 there = toClip * toWorld * vec4(normal, 1.0);
    // An end behind the camera is moved to just in front of it.
    const float nearest = 0.01;
    if (here.w < nearest) here = mix(here, there, (nearest - here.w) / max(there.w - here.w, nearest));
    if (there.w < nearest) there = mix(there, here, (nearest - there.w) / max(here.w - there.w, nearest));
    vec2 way = (there.xy / there.w - here.xy / here.w) * pictureSize.xy;
    vec2 across = length(way) > 0.0 ? normalize(vec2(-way.y, way.x)) : vec2(0.0, 1.0);
    gl_Position = here + vec4(across * uv.x * uv.y * pictureSize.zw * here.w, 0.0, 0.0);
    tint = colour;
}

#else

void main() { shownColour = tint; }

#endif
