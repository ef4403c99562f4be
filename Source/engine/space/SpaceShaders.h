#pragma once
// The shaders for all 3D objects. Metallic surfaces reflect a bright room with a darker floor.

namespace Qz::Engine {

inline constexpr int cMaxLights = 8; // must match MOST_LIGHTS in the shader

inline constexpr const char* cSpaceVertexShader = R"(#version 300 es
layout(location=0) in vec3 at; layout(location=1) in vec3 normal; layout(location=2) in vec2 uv;
uniform mat4 toWorld; uniform mat3 turnNormal; uniform mat4 toClip;
out vec3 vAt; out vec3 vNormal; out vec2 vUv;
void main() {
    vec4 place = toWorld * vec4(at, 1.0);
    gl_Position = toClip * place; vAt = place.xyz; vNormal = turnNormal * normal; vUv = uv;
})";

// lightPlace: the position of a point light and 1 / range², or the direction towards a directional light and -1.
inline constexpr const char* cSpaceFragmentShader = R"(#version 300 es
precision highp float;
const int MOST_LIGHTS = 8;
uniform sampler2D mainTexture;
uniform vec4 color, textureST, tint, look; // tint.a: how much. look: own light, metal, gloss
uniform vec3 eye;
uniform int lights; uniform vec4 lightPlace[MOST_LIGHTS]; uniform vec3 lightColor[MOST_LIGHTS];
uniform vec4 fade, fog, wash, dissolve; uniform vec2 fogHeight; // their a: how much
in vec3 vAt; in vec3 vNormal; in vec2 vUv;
out vec4 pixel;
float grain(vec3 p) { return fract(sin(dot(p, vec3(12.9898, 78.233, 37.719))) * 43758.5453); }
float cloud(vec3 p) { // from 0 to 1, smooth from place to place
    vec3 cell = floor(p), t = smoothstep(0.0, 1.0, p - cell); vec2 one = vec2(0.0, 1.0);
    vec4 low = vec4(grain(cell), grain(cell + one.yxx), grain(cell + one.xyx), grain(cell + one.yyx));
    vec4 high = vec4(grain(cell + one.xxy), grain(cell + one.yxy), grain(cell + one.xyy), grain(cell + one.yyy));
    vec4 level = mix(low, high, t.z); vec2 line = mix(level.xy, level.zw, t.y);
    return mix(line.x, line.y, t.x);
}
void main() {
    float left = dissolve.a > 0.0 ? cloud(vAt * 12.0) * 0.98 + 0.02 - dissolve.a : 1.0;
    if (left < 0.0) discard;
    vec4 base = texture(mainTexture, vec2(0.0, 1.0) + vec2(1.0, -1.0) * (vUv * textureST.xy + textureST.zw)) * color;
    vec3 n = normalize(vNormal) * (gl_FrontFacing ? 1.0 : -1.0), v = normalize(eye - vAt);
    float metal = look.y, gloss = look.z, towards = clamp(dot(n, v), 0.0, 1.0);
    vec3 light = mix(vec3(0.34, 0.30, 0.40), vec3(0.62, 0.64, 0.70), 0.5 + 0.5 * n.y), shine = vec3(0.0);
    for (int i = 0; i < lights; ++i) {
        vec3 way = lightPlace[i].w < 0.0 ? lightPlace[i].xyz : lightPlace[i].xyz - vAt;
        float near = lightPlace[i].w < 0.0 ? 1.0 : max(0.0, 1.0 - dot(way, way) * lightPlace[i].w);
        vec3 l = normalize(way);
        light += lightColor[i] * near * near * max(dot(n, l), 0.0);
        shine += lightColor[i] * near * near * pow(max(dot(n, normalize(l + v)), 0.0), exp2(2.0 + 6.0 * gloss));
    }
    vec3 r = reflect(-v, n);
    vec3 room = mix(vec3(0.50, 0.33, 0.28), vec3(0.82, 0.80, 0.78), smoothstep(-0.45, 0.25, r.y));
    room += vec3(0.75) * smoothstep(0.45, 0.75, r.y) * (0.6 + 0.4 * r.x);
    float edge = pow(1.0 - towards, 4.0);
    vec3 lit = mix(base.rgb * light, base.rgb * (room + 0.25 * light), metal);
    lit += shine * mix(vec3(0.35 * gloss), base.rgb, metal) + edge * 0.22 * mix(vec3(1.0), base.rgb, metal);
    lit = mix(lit, base.rgb, look.x);
    lit = mix(lit, tint.rgb, tint.a);
    lit = mix(dissolve.rgb, lit, smoothstep(0.0, 0.1, left));
    lit = mix(lit, fog.rgb, fog.a * (1.0 - smoothstep(fogHeight.x, fogHeight.y, vAt.y)));
    lit = mix(lit, wash.rgb, wash.a);
    lit = mix(lit, fade.rgb, fade.a);
    pixel = vec4(clamp(lit, 0.0, 1.0) * base.a, base.a);
})";

} // namespace Qz::Engine
