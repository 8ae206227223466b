// The black hole's lens. The mesh is the unit quad, opened into a patch that covers the whole disk.

#include "cover.glsl"

out vec3 ray;            // in scene space

void main() {
    ray = cover(position.xy, model[3].xyz, length(model[0].xyz));
    gl_Position.z = -0.99 * gl_Position.w;       // the shadow sphere must not hide what lies in front of it
}
