// Glow around a body. The mesh is the unit quad (-1..1); it is turned toward the camera here and widened a little,
// because a near sphere looks larger than its radius: uv of length star_r always is the exact limb.

uniform float star_r;        // body radius / glow radius
out vec2 uv;
out vec3 side;           // direction from the star's centre to this point of the limb, in scene space
out vec3 front;          // toward the camera

void main() {
    vec3 centre = model[3].xyz, to_cam = camera - centre;
    float size = length(model[0].xyz), body = size * star_r, far = length(to_cam);
    front = to_cam / far;
    vec3 right = normalize(cross(vec3(view[0][1], view[1][1], view[2][1]), front));
    vec3 up = cross(front, right);
    float widen = far / sqrt(max(far * far - body * body, 0.01 * body * body));
    uv = position.xy;
    vec3 away = right * uv.x + up * uv.y, offset = away * size * widen;
    side = away;
    vec4 here = proj * (view * vec4(centre + offset, 1.0));
    vec4 near = proj * (view * vec4(centre + front * min(body * 1.25, 0.5 * (body + far)), 1.0));
    gl_Position = vec4(here.xy, near.z / near.w * here.w, here.w);   // drawn over its own star, behind nearer ones
}
