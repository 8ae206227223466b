// The usual vertex stage: corners as the mesh has them.
out vec3 place;         // in the part's own space
out vec3 scene;         // in the world
out vec3 normal;        // there too
out vec2 uv;

void main() {
    place = position;
    scene = (model * vec4(position, 1.0)).xyz;
    normal = transpose(inverse(mat3(model))) * mesh_normal;
    uv = mesh_uv;
    gl_Position = proj * (view * vec4(scene, 1.0));
}
