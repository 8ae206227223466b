#version 300 es
precision highp float;

// A drawing that melts away toward the border of its frame instead of being cut there.
in vec2 v_screen;
out vec4 frag;

uniform vec2 corner;       // of the frame, in parts of the view
uniform vec2 extent;
uniform vec2 rim;          // how wide it melts, in parts of the view

vec4 drawn();

void main() {
    vec2 inside = 0.5 * extent - abs(v_screen - corner - 0.5 * extent);
    vec2 light = smoothstep(vec2(0.0), rim, inside);
    frag = drawn() * light.x * light.y;
}
