// Star sphere. The mesh (unit sphere) is only a cover: the fragment shader cuts the exact round limb out of it.

out vec3 eye;            // camera, in the star's own turning frame, star radius = 1
out vec3 ray;

void main() {
    mat3 m = mat3(model);
    float s2 = dot(m[0], m[0]);
    vec3 p = position * 1.035;
    eye = (camera - model[3].xyz) * m / s2;
    ray = p - eye;
    gl_Position = proj * (view * (model * vec4(p, 1.0)));
}
