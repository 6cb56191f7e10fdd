// What the player does not have yet.
vec4 Paint(vec2 at, vec4 color) {
    vec4 texel = Picture(at);
    float light = dot(texel.rgb, vec3(0.299, 0.587, 0.114));
    return vec4(vec3(light) * vec3(0.92, 0.88, 1.0), texel.a) * color;
}
