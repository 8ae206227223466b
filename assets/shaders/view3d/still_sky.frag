// The sky as it was painted when the camera last moved, pixel by pixel.
uniform sampler2D picture;

void main() { frag = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }
