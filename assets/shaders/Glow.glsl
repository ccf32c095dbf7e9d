// Sparks and flashes: an effect whose light is added to what lies behind.
#include "Effect.glsl"
#pragma blend add
