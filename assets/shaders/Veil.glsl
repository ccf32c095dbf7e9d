// Lays a soft picture over a sharp one.
#pragma blend alpha
#include "Picture.glsl"

uniform vec4 _Value;  // the share of the soft one

#ifndef VERTEX

void main() { shownColour = vec4(texture(_MainTex, spot).rgb, _Value.x); }

#endif
