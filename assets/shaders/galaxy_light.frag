#version 300 es
precision highp float;

// Paints the two pictures behind the galaxy map. Each is painted once and kept; nothing here runs per frame.
//   mode 0  the sky, fixed to the screen
//   mode 1  the light of one galaxy, fixed to the map: square, GalaxyLight::SPAN map units across
uniform int mode;
uniform int quality;       // 0 phone, 1, 2 full
uniform float seed;        // 0 to 97
uniform vec2 size;
uniform sampler2D crowd;   // mode 1. r: where suns crowd, g: the hearts
uniform sampler2D run;     // mode 1. rg: which way the crowd runs (cos, sin of twice the angle)
in vec2 v_uv;
out vec4 frag;


uint scramble(uint h) { h ^= h >> 16; h *= 2246822507u; h ^= h >> 13; h *= 3266489909u; return h ^ (h >> 16); }

vec3 hash3(ivec2 p, int k) {
	uint h = scramble(uint(p.x) * 0x9E3779B9u ^ scramble(uint(p.y) * 0x85EBCA6Bu ^ uint(k) * 0xC2B2AE35u));
	return vec3(h & 1023u, (h >> 10) & 1023u, (h >> 20) & 1023u) / 1023.0;
}

float slope(ivec2 i, vec2 d) { float a = hash3(i, 7).x * 6.2831853; return dot(vec2(cos(a), sin(a)), d); }

float noise(vec2 p) {      // 0 to 1, about 0.5
	ivec2 i = ivec2(floor(p));
	vec2 f = p - vec2(i), u = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
	float top = mix(slope(i, f), slope(i + ivec2(1, 0), f - vec2(1, 0)), u.x);
	float low = mix(slope(i + ivec2(0, 1), f - vec2(0, 1)), slope(i + ivec2(1, 1), f - vec2(1, 1)), u.x);
	return 0.5 + 0.72 * mix(top, low, u.y);
}

float fbm(vec2 p, int octaves) {
	const mat2 turn = mat2(1.6, 1.2, -1.2, 1.6);
	float s = 0.0, a = 0.5;
	for (int i = 0; i < 6; i++) {
		if (i >= octaves) break;
		s += a * noise(p);
		p = turn * p + 17.3;
		a *= 0.5;
	}
	return s / (1.0 - exp2(-float(octaves)));
}

float grain_of_picture() { return (hash3(ivec2(gl_FragCoord.xy), 3).x - 0.5) / 255.0; }     // hides the steps of dark gradients


// ---- the light of a galaxy -----------------------------------------------------------------------------------------

vec2 run_at(vec2 uv) {
	vec2 d = texture(run, uv).rg * 2.0 - 1.0;
	float a = 0.5 * atan(d.y, d.x);
	return vec2(cos(a), sin(a)) * min(length(d) * 1.6, 1.0);
}

vec2 from_afar(vec2 uv, float r) {     // crowd and hearts, blurred over the radius r
	vec2 s = vec2(0.0);
	for (int i = 0; i < 12; i++) {
		float a = float(i) * 2.399963, k = sqrt((float(i) + 0.5) / 12.0);
		s += textureLod(crowd, uv + vec2(cos(a), sin(a)) * k * r, 1.4).rg * (1.0 - 0.6 * k);
	}
	return s / 7.0;
}

vec2 young_cloud(vec2 p) {             // x how bright, y which colour
	vec2 best = vec2(0.0);
	for (int k = 0; k < 9; k++) {
		ivec2 c = ivec2(floor(p)) + ivec2(k % 3 - 1, k / 3 - 1);
		vec3 h = hash3(c, 21), g = hash3(c, 22);
		float d = length(p - vec2(c) - h.xy) / (0.12 + 0.42 * g.x * g.x);
		float b = exp(-d * d * 1.6) * step(0.62, h.z) * (0.35 + 0.65 * g.z);
		if (b > best.x) best = vec2(b, g.y);
	}
	return best;
}

vec4 galaxy(vec2 uv) {
	vec2 wide = from_afar(uv, 0.17);
	if (wide.x + wide.y < 0.002) return vec4(0.0);

	int octaves = 3 + quality, steps = quality == 0 ? 3 : 6;
	vec2 p = uv * 14.0 + seed * 3.1, outward = normalize(uv - 0.5 + 1e-5);
	vec2 warp = vec2(fbm(p * 0.6, 3), fbm(p * 0.6 + 41.0, 3)) - 0.5, bent = uv + warp * 0.045;
	float here = texture(crowd, bent).r, heart = texture(crowd, uv).g;
	vec2 close = from_afar(uv + warp * 0.03, 0.05);

	// threads drawn out along the arms
	float threads = 0.0, weight = 0.0;
	for (int side = 0; side < 2; side++) {
		vec2 at = uv, last = run_at(uv) * (side == 0 ? 1.0 : -1.0);
		for (int i = 0; i < 6; i++) {
			if (i >= steps) break;
			float k = 1.0 - float(i) / float(steps);
			threads += k * fbm((at + warp * 0.02) * 60.0 + seed, 3);
			weight += k;
			vec2 d = run_at(at);
			last = dot(d, last) < 0.0 ? -d : d;
			at += last * 0.0042;
		}
	}
	threads /= weight;
	float fine = fbm(p * 4.5 + warp * 4.0, octaves), patches = 0.45 + 1.1 * smoothstep(0.3, 0.7, fbm(p * 1.1 + 60.0, 3));
	float cloud = clamp((threads * 0.65 + fine * 0.35 - 0.36) * 4.0, 0.0, 1.6);

	// dust: a lane on the inner side of each arm, and loose banks
	float edge = texture(crowd, bent + outward * 0.016).r - texture(crowd, bent - outward * 0.010).r;
	float dust = smoothstep(0.05, 0.55, edge) * smoothstep(0.36, 0.56, threads * 0.5 + fine * 0.5)
	           + smoothstep(0.52, 0.66, threads * 0.4 + fbm(p * 2.4 + warp * 3.0 + 9.0, octaves) * 0.6) * 0.8;

	// cold far out, warm near the heart
	float young = 1.0 - smoothstep(0.02, 0.45, wide.y + close.y * 0.5);
	vec3 outer = mix(vec3(0.07, 0.34, 0.86), vec3(0.20, 0.24, 0.90), smoothstep(0.35, 0.65, fbm(p * 0.7 + 80.0, 3)));
	vec3 gas = mix(vec3(0.50, 0.32, 0.60), outer, young), suns = mix(vec3(1.0, 0.80, 0.66), vec3(0.52, 0.72, 1.0), young);

	vec3 c = gas * (close.x * (0.12 + 0.375 * cloud) + wide.x * 0.13);
	c += suns * here * here * cloud * cloud * patches * 0.50;
	c += vec3(1.0, 0.68, 0.40) * (heart * 0.14 + close.y * 0.22 + wide.y * 0.24) * (0.80 + 0.24 * cloud);
	c += vec3(1.0, 0.84, 0.64) * heart * heart * heart * heart * 0.62;
	c *= 1.0 - 0.72 * min(dust, 1.0) * smoothstep(0.02, 0.25, close.x) * (1.0 - 0.85 * smoothstep(0.05, 0.5, close.y));

	// young clouds, soft enough never to be taken for a charted sun
	vec2 k = young_cloud((uv + warp * 0.012) * 40.0);
	c += mix(vec3(0.90, 0.22, 0.46), vec3(0.22, 0.52, 1.0), step(0.5, k.y)) * k.x * smoothstep(0.3, 0.85, here) * young * patches * (0.4 + cloud) * 0.20;

	c = (1.0 - exp(-c * 2.35)) * smoothstep(0.5, 0.42, length(uv - 0.5));
	c = max(c + grain_of_picture(), 0.0);
	return vec4(c, max(max(c.r, c.g), c.b));
}


// ---- the sky -------------------------------------------------------------------------------------------------------

vec3 far_galaxy(vec2 p, ivec2 c, float cell) {     // a small tilted disc with a bright heart
	vec3 h = hash3(c, 31), g = hash3(c, 32);
	if (h.z < 0.35) return vec3(0.0);
	vec2 d = p - (vec2(c) + 0.2 + 0.6 * h.xy) * cell;
	float a = g.x * 3.1416, radius = cell * (0.016 + 0.070 * g.y * g.y * g.y);
	d = vec2(d.x * cos(a) + d.y * sin(a), (d.y * cos(a) - d.x * sin(a)) / (0.22 + 0.7 * g.z));
	float r = length(d) / radius;
	if (r > 6.0) return vec3(0.0);
	float arm = 0.75 + 0.25 * cos(2.0 * atan(d.y, d.x) - 5.0 * log(r + 0.3));
	return mix(vec3(0.50, 0.62, 1.0), vec3(1.0, 0.80, 0.58), exp(-r * 0.9)) * (exp(-r * 1.1) * arm * 0.55 + exp(-r * r * 5.0) * 0.5);
}

vec3 stars(vec2 p, float cell, float radius, float bright, float halo, int layer) {
	ivec2 i = ivec2(floor(p / cell));
	vec3 h = hash3(i, 41 + layer), g = hash3(i, 51 + layer);
	float d = length(p - (vec2(i) + 0.2 + 0.6 * h.xy) * cell) * min(size.y, 1200.0);     // same size on dense displays
	float b = exp(-d * d / (radius * radius)) * bright + exp(-d * 0.30) * halo;
	return mix(vec3(0.70, 0.82, 1.0), vec3(1.0, 0.86, 0.70), step(0.7, g.x)) * b * g.y * g.y * step(0.35, h.z);
}

vec4 sky(vec2 uv) {
	vec2 p = vec2((uv.x - 0.5) * size.x / size.y + 0.889, uv.y);     // one unit is the height; narrow screens see the middle
	int octaves = 4 + quality;
	vec2 q = mat2(0.80, 0.60, -0.60, 0.80) * p * 1.15 + seed;
	vec2 warp = vec2(fbm(q * 1.2 + 3.0, octaves - 1), fbm(q * 1.2 + 47.0, octaves - 1)) - 0.5;
	float calm = smoothstep(0.25, 1.05, length((uv - vec2(0.42, 0.52)) * vec2(1.42, 1.15)));     // 0 where the galaxy stands
	float veil = smoothstep(0.34, 0.70, fbm(q * vec2(1.0, 1.7) + warp * 1.9, octaves)) * (0.30 + 0.9 * calm);
	float seam = max(1.0 - abs(2.0 * fbm(q * 1.6 + warp * 2.6 + 7.0, octaves) - 1.0) * 3.2, 0.0);
	float hole = smoothstep(0.50, 0.70, fbm(q * 2.0 - warp * 2.4 + 19.0, octaves));
	float tone = smoothstep(0.35, 0.65, fbm(q * 0.8 + 90.0, 3));

	vec3 c = vec3(0.014, 0.019, 0.042) + vec3(0.012, 0.022, 0.052) * calm;
	c += mix(vec3(0.07, 0.19, 0.50), vec3(0.25, 0.14, 0.48), tone) * (veil * veil * 0.85 + veil * 0.16);
	c += mix(vec3(0.12, 0.30, 0.62), vec3(0.44, 0.25, 0.62), tone) * seam * seam * sqrt(seam) * veil * 0.42;
	c *= 1.0 - 0.75 * hole;

	for (int k = 0; k < 9; k++) c += far_galaxy(p, ivec2(floor(p / 0.17)) + ivec2(k % 3 - 1, k / 3 - 1), 0.17) * 0.95;
	c += stars(p, 0.0095, 0.55, 0.55, 0.0, 0) + stars(p, 0.028, 0.75, 0.9, 0.0, 1) + stars(p, 0.12, 1.05, 1.2, 0.16, 2);

	return vec4(clamp(c + grain_of_picture(), 0.0, 1.0), 1.0);
}


void main() {
	frag = mode == 1 ? galaxy(v_uv) : sky(v_uv);
}
