// How light becomes a colour on the screen, and back.

// Light beyond this fades into white instead of ending in a hard edge.
const float knee = 0.72;
const vec3 brightness = vec3(0.30, 0.59, 0.11);
const float saturation = 1.08;

vec3 encoded(vec3 light) {
    return mix(light * 12.92, 1.055 * pow(max(light, 0.00001), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, light));
}

vec3 decoded(vec3 code) {
    return mix(code / 12.92, pow((code + 0.055) / 1.055, vec3(2.4)), step(0.04045, code));
}

// Stronger colours and a soft end towards white.
vec3 toned(vec3 light) {
    light = max(mix(vec3(dot(light, brightness)), light, saturation), 0.0);
    vec3 above = max(light - knee, 0.0);
    return min(light, knee) + (1.0 - knee) * (1.0 - exp(-above / (1.0 - knee)));
}

vec3 untoned(vec3 light) {
    vec3 above = max(light - knee, 0.0) / (1.0 - knee);
    light = min(light, knee) - (1.0 - knee) * log(max(1.0 - above, 0.01));
    return mix(vec3(dot(light, brightness)), light, 1.0 / saturation);
}

vec3 shown(vec3 light) { return encoded(toned(light)); }
