// Letters from a picture of distances: 0.5 on the edge, more inside.
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;    // in the picture's values
uniform vec4 _UnderlayColor;    // a second, hard shadow
uniform vec4 _UnderlayOffset;   // in texture coordinates

vec4 Over(vec4 front, vec4 back) { return front + back * (1.0 - front.a); }
vec4 Ink(vec4 color) { return vec4(color.rgb * color.a, color.a); }

vec4 Paint(vec2 at, vec4 color) {
    float edge = texture(_MainTexture, at).a - 0.5;
    float blur = max(fwidth(edge), 0.0001);
    float face = clamp(edge / blur + 0.5, 0.0, 1.0);
    float whole = clamp((edge + _OutlineWidth) / blur + 0.5, 0.0, 1.0);
    vec4 ink = Over(color * face, Ink(_OutlineColor) * color.a * whole);
    if (_UnderlayColor.a == 0.0) return ink;
    float below = texture(_MainTexture, at - _UnderlayOffset.xy).a - 0.5 + _OutlineWidth;
    return Over(ink, Ink(_UnderlayColor) * color.a * clamp(below / blur + 0.5, 0.0, 1.0));
}
