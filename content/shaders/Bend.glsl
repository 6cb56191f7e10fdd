// Plants that give way. The mesh is an upright strip of height 1 about its middle.
#define FORMS
uniform float _BendAngle;      // radians by which the upper end has turned, counter-clockwise
uniform float _TextureAngle;   // radians that bring the picture back upright in a turned strip
uniform vec4 _TextureRescale;  // strip to picture, per axis; 0: the strip shows the picture as it is

#ifdef VERTEX
// The strip becomes an arc of its own length. A turned one bends about its middle, others at the foot.
void Form(inout vec3 position, inout vec2 at) {
    float root = _TextureRescale.x == 0.0 ? -0.5 : 0.0;
    float along = position.y - root;
    if (along <= 0.0 || abs(_BendAngle) < 0.001) return;
    float angle = _BendAngle * along / (0.5 - root);
    float radius = along / angle;
    position.xy = vec2(-radius * (1.0 - cos(angle)), root + radius * sin(angle)) +
                  position.x * vec2(cos(angle), sin(angle));
}
#else
vec4 Paint(vec2 at, vec4 color) {
    if (_TextureRescale.x != 0.0) {
        float c = cos(_TextureAngle), s = sin(_TextureAngle);
        vec2 p = at - 0.5;
        at = vec2(p.x * c + p.y * s, p.y * c - p.x * s) * _TextureRescale.xy + 0.5;
    }
    bool isInside = at == clamp(at, 0.0, 1.0);
    return isInside ? Picture(at) * color : vec4(0);
}
#endif
