// Cloud tops of giants, worked out for each pixel or painted on maps.

#include "planet.glsl"

uniform float seed;
uniform vec3 col_a;               // = 0.86 0.78 0.64
uniform vec3 col_b;               // = 0.6 0.4 0.26
uniform vec3 col_c;               // = 0.96 0.93 0.87
uniform float band_contrast;      // = 1
uniform vec3 texture_tint;        // = 1 1 1


// What the sun shines on.
struct Tops {
    vec3 colour;    // linear
    vec3 slope;
    float tone;     // 0 dark belt, 1 bright zone
    vec3 glow;      // besides that of the hot deep
};
