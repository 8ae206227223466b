// Lens glare, over everything. The mesh is the unit quad.

uniform float star_r;
out vec2 uv;

void main() {
    vec3 centre = model[3].xyz, to_cam = camera - centre;
    float size = length(model[0].xyz), body = size * star_r, far = length(to_cam);
    vec3 front = to_cam / far;
    vec3 right = normalize(cross(vec3(view[0][1], view[1][1], view[2][1]), front));
    vec3 up = cross(front, right);
    float widen = far / sqrt(max(far * far - body * body, 0.01 * body * body));
    uv = position.xy;
    vec4 p = proj * (view * vec4(centre + (right * uv.x + up * uv.y) * size * widen, 1.0));
    gl_Position = vec4(p.xy, -0.999 * p.w, p.w);
}
