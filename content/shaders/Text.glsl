// Letters from a picture of distances: 0.5 on their edge, 1 eight pixels inside. Whole numbers added to
// the place in the picture say what is drawn; see the painter in TextBlock.cpp.
#define FORMS
#ifdef VERTEX
out float Growth;  // in pixels of the picture
out vec3 Hole;     // what lies above and is left out: where, and by how much it is grown; below 0: nothing

void Form(inout vec3 position, inout vec2 at) {
    vec2 code = floor(at);
    at = fract(at);
    Growth = code.x * 0.12;
    Hole = vec3(0.0, 0.0, code.y - 1.0);
    if (code.y > 1.0) Hole = vec3(mod(code.y - 2.0, 17.0) - 8.0, floor((code.y - 2.0) / 17.0) - 8.0, Growth);
}
#else
in float Growth;
in vec3 Hole;

float Depth(vec2 at) { return (texture(_MainTexture, at).r - 0.5) * 16.0; }

vec4 Paint(vec2 at, vec4 color) {
    vec2 size = vec2(textureSize(_MainTexture, 0));
    vec2 right = dFdx(at) * size, up = dFdy(at) * size;
    float pixel = sqrt(abs(right.x * up.y - right.y * up.x));  // of the screen, in those of the picture
    float cover = clamp((Depth(at) + Growth) / pixel + 0.5, 0.0, 1.0);
    // The hole begins one pixel below the edge of what covers it, so that nothing shows between them.
    if (Hole.z >= 0.0) cover *= 1.0 - clamp((Depth(at + Hole.xy / size) + Hole.z) / pixel - 0.5, 0.0, 1.0);
    return color * cover;
}
#endif
