// Disk of gas or dust in the x-z plane of its node. The mesh is the unit quad: it is opened here into a patch
// that covers the whole disk, so that the disk has thickness and can be seen edge-on.

#include "cover.glsl"

uniform float half_size;
uniform float lens_cut;
out vec3 eye;            // camera in the disk's frame
out vec3 ray;

void main() {
    mat3 m = mat3(model);
    float s2 = dot(m[0], m[0]);
    eye = (camera - model[3].xyz) * m / s2;
    ray = cover(position.xy, model[3].xyz, sqrt(s2) * half_size * 1.02) * m / s2;
    if (lens_cut > 0.5) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);     // a black hole shows its disk through the lens
}
