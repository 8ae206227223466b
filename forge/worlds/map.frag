// Lays a world out as a map: once round it from left to right, from the north pole down. Stands behind the shader that
// draws the world itself, in the place of its light. MAP names the picture.

const int COLOUR = 0, SLOPE = 1, GLOW = 2;

in vec2 v_uv;

uniform float rows;     // pixels from pole to pole

// The display colour that linear() turns into this light.
vec3 shown(vec3 light) {
    vec3 c = sqrt(clamp(light, 0.0, 1.0));
    for (int i = 0; i < 4; i++) c -= (linear(c) - light) / max(c * (1.36 + 0.96 * c), 0.01);
    return clamp(c, 0.0, 1.0);
}

// -4 to 4, most exact about 0.
vec2 squeezed(vec2 slope) { return 0.5 + 0.25 * sign(slope) * sqrt(min(abs(slope), 4.0)); }

#ifdef ROCK
vec3 painted(vec3 p, float px) {
    float day = city_col == vec3(0.0) ? 1.0 : -1.0;     // lamps as they shine at night
    Ground g = ground(p, eye_amt > 0.0 ? p.z : day, px);
    if (MAP == COLOUR) return shown(g.colour + min(g.glow, 1.0));
    if (MAP == GLOW) return shown(g.glow);
    vec3 east = normalize(vec3(p.z, 0.0, -p.x)), south = cross(east, p);
    return vec3(squeezed(vec2(dot(g.slope, east), dot(g.slope, south))), 0.0);
}
#else
vec3 painted(vec3 p, float px) { return shown(tops(p, px, vec3(0.0), vec3(0.0)).colour); }
#endif

void main() {
    sow(seed);
    float way = (v_uv.x - 0.5) * 2.0 * PI, down = v_uv.y * PI;
    vec3 p = vec3(sin(way) * sin(down), cos(down), cos(way) * sin(down));
    frag = vec4(painted(p, PI / rows), 1.0);
}
