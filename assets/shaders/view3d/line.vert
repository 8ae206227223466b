// A line as a ribbon of even width, whatever its distance.
uniform float width;        // = 1.5 pixels

out vec2 uv;

void main() {
    vec4 here = proj * (view * (model * vec4(position, 1.0))), there = proj * (view * (model * vec4(position + mesh_normal * 0.01, 1.0)));
    vec2 way = (there.xy / there.w - here.xy / here.w) * pixels;
    vec2 across = length(way) > 0.0 ? normalize(vec2(-way.y, way.x)) : vec2(0.0);
    uv = mesh_uv;
    gl_Position = here;
    gl_Position.xy += across * mesh_uv.y * width / pixels * here.w;
}
