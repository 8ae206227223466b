uniform vec4 colour;        // = 1 1 1 1

void main() { frag = vec4(colour.rgb * colour.a, colour.a); }
