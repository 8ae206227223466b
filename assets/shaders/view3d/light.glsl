// What the shaders of stars and black holes share: dice, and light laid over what is behind it.

uint scramble(uint h) {
    h ^= h >> 16; h *= 2246822507u;
    h ^= h >> 13; h *= 3266489909u;
    return h ^ (h >> 16);
}

float unit(uint h) { return float(h >> 8) * (1.0 / 16777216.0); }

uint seed_key(float s) { return scramble(uint(int(floor(s * 1000.0 + 0.5))) + 77u); }

// An even spread of values over neighbouring pixels, without clumps.
float scatter() { return fract(dot(gl_FragCoord.xy, vec2(0.75487767, 0.56984029))); }

float peak(vec3 c) { return max(c.r, max(c.g, c.b)); }

// Premultiplied result: light c that hides `cover` of what is behind it.
// A little grain keeps dark gradients free of steps.
vec4 lay(vec3 c, float cover) {
    uvec2 q = uvec2(gl_FragCoord.xy);
    float grain = unit(scramble(q.x * 2654435761u ^ q.y * 2246822519u)) - 0.5;
    c += grain * (1.2 / 255.0) * step(0.0005, peak(c));
    return vec4(clamp(c, 0.0, 1.0), clamp(cover, 0.0, 1.0));
}
