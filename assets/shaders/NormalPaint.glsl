// Copies the fine relief of one part into the texture of a whole bike.
#pragma sides both
#include "Scene.glsl"

uniform sampler2D _Normal;

#ifdef VERTEX

void main() { placeVertex(); }

#else

void main() { shownColour = vec4(texture(_Normal, at).rgb, 1.0); }

#endif
