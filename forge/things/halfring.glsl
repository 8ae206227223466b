
// The half ring from near by, without its star: form 1 to 5 segments, the first on the right.
void halfring(inout Hit h, vec3 p) {
    float k = TAU / 10.0, r = length(p.xz), wide = form * k * 0.5;
    vec3 q = p;
    q.xz *= spin(TAU / 4.0 - wide);
    float a = atan(q.x, q.z), beyond = (abs(a) - wide) * min(r, 1.0) * 0.9, along = a + wide;
    float joint = abs(along - floor(along / k + 0.5) * k) * r, rib = abs(along - (floor(along / k * 6.0) + 0.5) * k / 6.0) * r;
    put(h, max(max(band(p, 0.955, 0.040, 0.105), beyond), 0.016 - joint) * 0.8, HULL);
    put(h, max(band(p, 0.905, 0.012, 0.085), max(beyond, 0.04 - joint)) * 0.8, BRASS);
    put(h, max(max(band(p, 0.970, 0.040, 0.122), beyond), rib - 0.010) * 0.7, STEEL);
    put(h, max(band(vec3(p.x, abs(p.y) - 0.128, p.z), 0.955, 0.048, 0.012), max(beyond, 0.014 - joint)) * 0.8, TRIM);
    put(h, max(hoop(vec3(p.x, abs(p.y) - 0.150, p.z), 0.985, 0.009), max(beyond, 0.03 - joint)) * 0.8, LAMP);
    put(h, max(hoop(p, 0.955, 0.004), -p.z - 0.05), STEEL);                 // the guide wire for what is still to come
}
