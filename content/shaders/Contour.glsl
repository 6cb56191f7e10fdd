// The band along the ground: repeats along it, ends at its upper and lower edge.
vec4 Paint(vec2 at, vec4 color) {
    return Picture(vec2(at.x, clamp(at.y, 0.0, 1.0))) * color;
}
