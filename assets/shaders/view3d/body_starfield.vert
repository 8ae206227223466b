// The sky: a sphere (or any closed mesh) around the camera. Only its directions count.

out vec3 ray;

void main() {
    vec4 world = model * vec4(position, 1.0);
    ray = world.xyz - camera;
    vec4 p = proj * vec4(mat3(view) * ray, 1.0);
    gl_Position = vec4(p.xy, p.w * 0.99999, p.w);
}
