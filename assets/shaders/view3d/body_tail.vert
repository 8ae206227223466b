// A comet's tail: an open cone from the nucleus away from the sun, blunt at the head, swept sideways by `bend`.

#include "planet.glsl"

uniform float bend;

out vec3 place;
out vec3 scene;

void main() {
    float along = 0.5 - position.y;
    float blunt = along > 0.0 ? inversesqrt(along) : 0.0;
    vec3 p = vec3(position.x * blunt, position.y, position.z * blunt);
    place = p;
    p.x += bend * along * along;
    scene = (model * vec4(p, 1.0)).xyz;
    gl_Position = proj * (view * vec4(scene, 1.0));
}
