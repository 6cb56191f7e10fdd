// A stain on the ball: its picture, turned about the middle.
uniform float _Rotation;  // radians, counter-clockwise

vec4 Paint(vec2 at, vec4 color) {
    float c = cos(_Rotation), s = sin(_Rotation);
    vec2 p = at - 0.5;
    at = vec2(p.x * c + p.y * s, p.y * c - p.x * s) + 0.5;
    return at == clamp(at, 0.0, 1.0) ? Picture(at) * color : vec4(0);
}
