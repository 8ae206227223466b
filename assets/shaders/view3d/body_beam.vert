// A beam of light or matter, leaving its node's origin along its y axis. The mesh is the unit quad:
// here it becomes the screen patch that covers the whole beam, from any side and also end-on.

uniform float beam_len;
uniform float t_start;
out vec3 eye;            // camera in the beam's own frame
out vec3 ray;

void main() {
    mat3 m = mat3(model), cam = mat3(view);
    float s2 = dot(m[0], m[0]), s = sqrt(s2);
    eye = (camera - model[3].xyz) * m / s2;
    vec3 a = (view * (model * vec4(0.0, t_start * beam_len, 0.0, 1.0))).xyz;
    vec3 b = (view * (model * vec4(0.0, beam_len, 0.0, 1.0))).xyz;
    if (b.z > -0.3) b = mix(a, b, (a.z + 0.3) / (a.z - b.z));          // the tip may pass the camera
    float wa = 2.2 * s * (0.05 + 0.09 * t_start * beam_len) / -a.z, wb = 2.2 * s * (0.05 + 0.09 * beam_len) / -b.z;
    if (t_start <= 0.0) wa = max(wa, 1.95 * s / -a.z);                    // room for the field lines round a star
    vec2 pa = a.xy / -a.z, pb = b.xy / -b.z, d = pb - pa;
    d = dot(d, d) > 1e-8 ? normalize(d) : vec2(0.0, 1.0);
    vec2 p = position.y > 0.0 ? pb + d * wb : pa - d * wa;
    p += vec2(-d.y, d.x) * position.x * max(wa, wb);
    ray = (vec3(p, -1.0) * cam) * m;
    vec4 c = proj * vec4(p, -1.0, 1.0);
    gl_Position = vec4(c.xy, 0.0, c.w);
}
