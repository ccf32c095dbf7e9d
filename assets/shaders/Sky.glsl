// The sky behind everything solid: a gradient, and a wide glow around the sun.
#pragma queue 2500
#pragma depth test
#include "Scene.glsl"

#ifdef VERTEX

out vec2 spot;

void main() {
    spot = position.xy;
    gl_Position = vec4(position, 1.0);
}

#else

in vec2 spot;

void main() {
    vec4 near = fromClip * vec4(spot, -1.0, 1.0);
    vec4 far = fromClip * vec4(spot, 1.0, 1.0);
    vec3 way = normalize(far.xyz / far.w - near.xyz / near.w);
    float height = pow(max(way.y, 0.0), 0.6);
    vec3 light = mix(horizon.rgb, middle.rgb, clamp((height - 0.04) / 0.22, 0.0, 1.0));
    light = mix(light, zenith.rgb, clamp((height - 0.26) / 0.34, 0.0, 1.0));
    light += pow(max(dot(way, toSun.xyz), 0.0), 6.0) * zenith.w * sunLight.rgb / max(sunLight.w, 0.001);
    // Noise of less than one step hides the steps of the gradient.
    float noise = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584))));
    shownColour = vec4(shown(light) + (noise - 0.5) / 255.0, 1.0);
}

#endif
