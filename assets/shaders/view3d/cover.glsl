// Turns the unit quad into a screen patch that covers a ball around a point, from any distance and from inside.
vec3 cover(vec2 corner, vec3 centre, float radius) {
    vec3 to_cam = camera - centre;
    float far = length(to_cam);
    vec3 dir;
    if (far > radius * 1.1) {
        vec3 front = to_cam / far;
        vec3 right = normalize(cross(vec3(view[0][1], view[1][1], view[2][1]), front));
        float reach = radius * far / sqrt(far * far - radius * radius);
        dir = (right * corner.x + cross(front, right) * corner.y) * reach - to_cam;
        vec4 p = proj * (view * vec4(camera + dir, 1.0));
        gl_Position = vec4(p.xy, 0.0, p.w);
    } else {
        vec2 p = (corner + vec2(proj[2][0], proj[2][1])) / vec2(proj[0][0], proj[1][1]);
        dir = vec3(p, -1.0) * mat3(view);
        gl_Position = vec4(corner, 0.0, 1.0);
    }
    return dir;
}
