// For passes over a whole picture.
#pragma depth off
#include "Tone.glsl"

uniform sampler2D _MainTex;

#ifdef VERTEX

layout(location = 0) in vec3 position;

out vec2 spot;

void main() {
    spot = position.xy * 0.5 + 0.5;
    gl_Position = vec4(position, 1.0);
}

#else

in vec2 spot;
out vec4 shownColour;

#endif
