// A star's beam of light with half of its magnetic field (t_start 0), or a jet of matter with racing knots (t_start above 0).

#include "light.glsl"
#include "plasma.glsl"

in vec3 eye;
in vec3 ray;

uniform vec3 beam_col;
uniform float intensity;      // = 1
uniform float beam_len;       // = 6
uniform float pulse_speed;
uniform float t_start;        //         where it begins, share of its length

const float FIELD = 1.9;      // how far out the magnetic field is seen

void main() {
    vec3 d = normalize(ray), col = vec3(0.0), deep = pow(beam_col, vec3(2.4));
    deep.r = max(deep.r, 0.54 * deep.g);             // blue brightens to ice, not to cyan
    float flow = time * motion_scale;

    // the point of the view that lies deepest in the cone of radius 0.05 + 0.09 y
    float a = dot(d.xz, d.xz), b = dot(eye.xz, d.xz), c = dot(eye.xz, eye.xz);
    float m = 0.05 + 0.09 * eye.y, n = 0.09 * d.y, s = (n * c - b * m) / (a * m - b * n);
    if (a < 0.25) s = mix((0.25 * beam_len - eye.y) / (d.y + 1e-4), s, smoothstep(0.02, 0.25, a));      // seen end-on
    vec3 p = eye + d * s;
    float t = p.y / beam_len, q = length(p.xz) / (0.05 + 0.09 * p.y);
    if (s > 0.0 && t > t_start && t < 1.0 && q < 2.2) {
        // threads wind round the axis and are drawn outward; they are away while the clock starts over
        float thread = 0.0;
        if (quality > 0) {
            float turn = atan(p.z, p.x) + 0.9 * p.y, along = 3.0 * log(0.3 + p.y) - flow * (0.6 + 0.2 * pulse_speed);
            thread = churn(vec3(2.2 * q * cos(turn), 2.2 * q * sin(turn), along), 5u, vec2(1.0, 0.0));
            if (motion_scale > 0.0) thread *= smoothstep(0.0, 3.0, flow) * (1.0 - smoothstep(4197.0, 4200.0, flow));
        }
        float hem = (q - 0.85) / 0.28;
        float g = 0.9 * exp(-9.0 * q * q) + (0.30 * exp(-2.6 * q * q) + 0.16 * exp(-hem * hem)) * (1.0 + 1.3 * thread);
        g *= (1.0 - t) * (1.0 - t) / (1.0 + 4.0 * t) * intensity;
        g *= min(inversesqrt(max(a, 0.01)), 8.0);                       // the way through it is longer at a slant
        if (t_start > 0.0) g *= smoothstep(t_start, t_start + 0.05, t);
        if (pulse_speed > 0.0) {
            float knot = 0.5 + 0.5 * sin(6.2831853 * (0.45 * p.y - fract(flow * pulse_speed * 0.1)));
            g *= 0.7 + 0.9 * knot * knot * knot;
        }
        col = deep * g * 4.0 + 0.8 * g * g * exp(-18.0 * q * q);
    }

    // field lines leave one pole and return to the other; each beam draws the half on its own side
    float near = dot(eye, d), room = near * near - dot(eye, eye) + FIELD * FIELD;
    if (t_start <= 0.0 && room > 0.0) {
        room = sqrt(room);
        float from = max(-near - room, 0.0), to = -near + room, cut = -eye.y / (abs(d.y) < 1e-4 ? 1e-4 : d.y);
        if (d.y > 0.0) from = max(from, cut); else to = min(to, cut);
        if (to > from) {
            float mid = clamp(-near, from, to), sum = 0.0, tide = 6.2831853 * fract(flow / 7.5);
            int steps = quality > 1 ? 24 : 12;
            float hop = 2.0 / float(steps), at = -1.0 + hop * (quality > 0 ? scatter() : 0.5);
            for (int i = 0; i < 24; i++) {
                if (i >= steps) break;
                float span = at < 0.0 ? mid - from : to - mid;
                vec3 x = eye + d * (mid + span * at * abs(at));         // steps crowd where the field is dense
                float r2 = dot(x, x) + 1e-4, flat2 = dot(x.xz, x.xz) + 1e-4;
                float line = r2 * sqrt(r2) / flat2;                     // how far out this field line reaches
                float sheet = 0.5 + 0.5 * cos(11.0 * log(line) - tide), spoke = 0.5 + 0.5 * cos(9.0 * atan(x.z, x.x));
                sheet *= sheet;
                float thread = mix(0.35, 3.4 * sheet * sheet * spoke * spoke * spoke, smoothstep(0.02, 0.35, flat2));
                thread = 0.05 + thread * smoothstep(0.25, 0.8, line);
                sum += thread * (1.0 - smoothstep(0.8, FIELD, line)) * span * abs(at) / (0.12 + r2);
                at += hop;
            }
            col += deep * sum * hop * 1.4 * intensity;
            if (q > 2.2 || t < 0.0) p = eye - d * near;
        }
    }
    if (peak(col) < 0.002) discard;
    col = 1.0 - exp(-col);
    vec4 z = proj * (view * (model * vec4(p, 1.0)));
    gl_FragDepth = clamp(z.z / z.w * 0.5 + 0.5, 0.0, 1.0);
    frag = lay(col, 0.4 * peak(col));
}
