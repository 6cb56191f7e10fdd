// The character shader for a ball that is a ghost: pale, and the scene shows through.
uniform vec4 _TintColor;
uniform float _Tint;             // share of the tint, 0 to 1
uniform float _DarkTintCutoff;   // what is darker keeps its own colour, so that outlines stay
uniform float _DarkLumCutoff;    // what is darker becomes black in the tint
uniform float _BrightLumCutoff;  // this much at the bright end becomes white in it

vec4 Paint(vec2 at, vec4 color) {
    vec4 texel = Picture(at);
    vec3 own = texel.rgb / max(texel.a, 0.004);
    float light = dot(own, vec3(0.299, 0.587, 0.114));
    float level = clamp((light - _DarkLumCutoff) / max(1.0 - _BrightLumCutoff - _DarkLumCutoff, 0.01), 0.0, 1.0);
    // From black over the tint to white, so that the drawing stays readable.
    vec3 tinted = level < 0.5 ? _TintColor.rgb * level * 2.0 : mix(_TintColor.rgb, vec3(1), level * 2.0 - 1.0);
    float share = _Tint * clamp(light / max(_DarkTintCutoff, 0.001), 0.0, 1.0);
    vec3 solid = mix(own, tinted, share);
    vec3 ghost = mix(vec3(0.42, 0.25, 0.75), vec3(0.95, 0.97, 1.0), smoothstep(0.1, 0.7, dot(solid, vec3(0.333))));
    return vec4(mix(solid, ghost, 0.85), 1) * texel.a * 0.85 * color;
}
