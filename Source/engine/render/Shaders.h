#pragma once
// The shaders of a Batch. If MASKS is defined, everything is clipped to that number of masks.

namespace Qz::Engine {

inline constexpr const char* cVertexShader = R"(
layout(location=0) in vec4 clip; layout(location=1) in vec4 place; layout(location=2) in vec4 shape;
layout(location=3) in vec4 fill; layout(location=4) in vec4 edge; layout(location=5) in float softness;
out vec4 vPlace; out vec4 vFill; flat out vec4 vShape; flat out vec4 vEdge; flat out float vSoftness;
void main() { gl_Position = clip; vPlace = place; vShape = shape; vFill = fill; vEdge = edge; vSoftness = softness; })";

// vPlace: xy is the point relative to the shape's centre, zw the texture coordinates. vShape: xy is half the shape's
// size, z its corner radius, w its border. If z is -1, the shape is a glyph, and its texture is a distance field. If z
// is -2 or less, the shape is a picture with the radius -2 - z, and w is the amount of greyscale.
inline constexpr const char* cFragmentShader = R"(precision highp float;
uniform sampler2D atlas;
in vec4 vPlace; in vec4 vFill; flat in vec4 vShape; flat in vec4 vEdge; flat in float vSoftness;
out vec4 color;
float box(vec2 p, vec2 h, float r) { vec2 q = abs(p) - h + r; return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - r; }
#ifdef MASKS
uniform mat3 maskPlace[MASKS]; uniform vec3 maskShape[MASKS];
float masked(mat3 place, vec3 shape) {
    vec3 q = place * vec3(gl_FragCoord.xy, 1.0);
    vec2 p = q.xy / q.z, w = fwidth(p);
    return clamp(0.5 - box(p, shape.xy, shape.z) / (0.5 * (w.x + w.y)), 0.0, 1.0);
}
#endif
void main() {
    vec4 texel = texture(atlas, vPlace.zw);
    vec2 w = fwidth(vPlace.xy);
    float pixel = 0.5 * (w.x + w.y);
    bool isPicture = vShape.z <= -2.0;
    float d = vShape.z == -1.0 ? (0.5 - texel.a) * 2.0 * vShape.x - vShape.w
                               : box(vPlace.xy, vShape.xy, isPicture ? -2.0 - vShape.z : vShape.z);
    float all = clamp(0.5 - d / max(pixel, 2.0 * vSoftness), 0.0, 1.0);
    float inner = vShape.w > 0.0 ? clamp(0.5 - (d + vShape.w) / pixel, 0.0, 1.0) : 1.0;
    if (vSoftness > 0.0) all *= all * (3.0 - 2.0 * all);
    if (isPicture) texel.rgb = mix(texel.rgb, vec3(dot(texel.rgb, vec3(0.299, 0.587, 0.114))), vShape.w);
    color = isPicture ? texel * vFill * (vShape.z < -2.0 ? all : 1.0) : mix(vEdge, vFill, inner) * all;
#ifdef MASKS
    for (int i = 0; i < MASKS; ++i) color *= masked(maskPlace[i], maskShape[i]);
#endif
})";

} // namespace Qz::Engine
