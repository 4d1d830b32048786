#pragma once

// Bodies of the shaders. Each computes the colour of one point, multiplied by its alpha. At hand are:
//
//     uv       the texture point            tint     the vertex colour, multiplied by its alpha
//     world    the point in the world       time     game time in seconds: see Motions in ShaderProgram.cpp
//     Read(_X, at)     the texture _X with its scale and offset, colours multiplied by alpha
//
//     Sunlight()       1 in the light, 0 in a shadow
//
// and each property by its name.
namespace ShaderCode {

constexpr const char* Lit = R"(
    vec4 colour = Read(_MainTex, uv) * Faded(_Color) * tint;
    return vec4(colour.rgb * mix(0.5, 1.0, Sunlight()), colour.a);
)";

// Red of the mask lets the card's picture through, green is the border inside of the frame, blue the room that a long
// description needs. The colour mask tells which colour goes where; what is blue on the frame keeps its own.
constexpr const char* CardFront = R"(
    vec4 frame = Read(_MainTex, uv);
    vec3 mask = texture(_MaskTexture, uv).rgb;
    vec3 areas = texture(_ColorMask, uv).rgb;
#ifdef MULTICOLOR_CARD_ON
    vec3 colour = mix(vec3(1), _CardColor.rgb, areas.r);
    colour = mix(colour, _CardColor2.rgb, areas.g);
    colour = mix(colour, _CardColor3.rgb, areas.b);
#else
    vec3 colour = mix(vec3(1), _CardColor.rgb, max(areas.r, max(areas.g, areas.b)));
#endif
    vec3 face = frame.rgb * mix(colour, vec3(1), mask.b);

    vec2 at = (uv - _CardImageArea.xy) / _CardImageArea.zw / max(_CardImageScale, 0.001) + 0.5;
    at -= vec2(_CardImageAdjustHorizontally, _CardImageAdjustVertical);
    // Beyond its edges the picture goes on as its own mirror image.
    vec3 picture = Read(_CardImage, 1.0 - abs(1.0 - abs(at))).rgb;
    if (_PremiumSwitch > 0.0) {
        float shine = Shine(uv);
        picture += picture * shine;
        face = mix(face, frame.rgb * vec3(1.2, 0.95, 0.42), 0.5 + 0.4 * sin(uv.y * 22.0 - time)) * (1.05 + shine);
    }
    float window = mask.r;
#ifdef LONG_DESCRIPTION_ON
    window *= 1.0 - mask.b;
#endif
    face = mix(face, picture * frame.a, window);
#ifdef INNER_BORDER_ON
    face *= 1.0 - 0.6 * mask.g;
#endif
    return Toned(vec4(face, frame.a), _Brightness, _Desaturation) * tint;
)";

constexpr const char* CardPart = R"(
    vec4 part = Read(_MainTex, uv) * Read(_Diffuse, uv) * Faded(_Color);
    float second = _TwoColorSwitch * smoothstep(0.45, 0.55, uv.x);
    part.rgb *= mix(_PrimaryColor.rgb, _SecondaryColor.rgb, second);
    part.rgb += part.rgb * _PremiumSwitch * Shine(uv);
    return Toned(part, _Brightness, _Desaturation) * tint;
)";

// Up to three textures that move over each other: fire, smoke and light are made of little else.
constexpr const char* Effect = R"(
#if defined(TEX2_ON) || defined(_TEX2_ON_ON)
#define HAS_SECOND
#endif
#if defined(TEX3_ON) || defined(_TEX3_ON_ON)
#define HAS_THIRD
#endif
    vec2 at = uv;
    vec2 fromCentre = uv - 0.5;
#ifdef UV_RADIAL_ON
    at = vec2(atan(fromCentre.y, fromCentre.x) / 6.2831853 + 0.5, 2.0 * length(fromCentre));
#endif
#ifdef UV_OFFSET_ON
    at += (texture(_Tex3, at + time * _Tex3_Scroll.xy).rg - 0.5) * _UVOffset;
#endif
    vec4 colour = Read(_MainTex, uv) * Read(_MainTexture, uv) * Read(_Tex1, at + time * _Tex1_Scroll.xy) * Faded(_Tex1_Color);
    colour.rgb *= _Tex1_Brightness;
#ifdef HAS_SECOND
    vec4 second = Read(_Tex2, at + time * _Tex2_Scroll.xy) * Faded(_Tex2_Color);
#ifdef TEX2_COLORADD_ON
    colour.rgb += colour.a * second.rgb * _Tex2_Brightness;
#else
    colour *= second * vec4(vec3(_Tex2_Brightness), 1);
#endif
#else
    colour.rgb *= _Tex2_Brightness;
#endif
#ifdef HAS_THIRD
    vec4 third = Read(_Tex3, at + time * _Tex3_Scroll.xy) * Faded(_Tex3_Color);
#ifdef TEX3_COLORADD_ON
    colour.rgb += colour.a * third.rgb * _Tex3_Brightness;
#else
    colour *= third * vec4(vec3(_Tex3_Brightness), 1);
#endif
#endif
    float visible = _alpha * smoothstep(0.0, 0.2, _radialalpha * 1.2 - 2.0 * length(fromCentre) * step(_radialalpha, 0.999));
    return colour * Faded(_TintColor) * tint * visible;
)";

// The picture dissolves along a noise. With a reach (_Centre.w), it dissolves outwards from a centre instead, and with
// a reach below 0 inwards.
constexpr const char* Dissolve = R"(
    vec4 picture = Read(_MainTex, uv) * Read(_Background_Texture, uv) * Faded(_Color);
    float mask = texture(_Texture_Mask, uv).r;
    float edge = Noise(uv * 9.0) * 0.6 + Noise(uv * 31.0) * 0.25 + length(uv - 0.5) * 0.2;
    float rim = 1.0;
    if (_Centre.w != 0.0) {
        edge = length((uv - _Centre.xy) * vec2(1.0, _Centre.z)) / abs(_Centre.w);
        edge = _Centre.w > 0.0 ? edge : 1.0 - edge;
        rim = 3.0;
    }
    float left = (edge - _dissolveamount * 1.2 + 0.1) * rim;
    float shown = _dissolveamount <= 0.0 ? 1.0 : smoothstep(0.0, 0.04, left);
    float glow = _dissolveamount <= 0.0 ? 0.0 : smoothstep(0.16, 0.04, left) * shown;
    picture.rgb += picture.a * _GlowColor.rgb * _GlowColor.a * glow;
    return picture * shown * mask * tint;
)";

constexpr const char* Glow = R"(
    vec4 mask = Read(_Texture_Mask, uv);
    return Read(_MainTex, uv) * Faded(_TintColor) * (mask.r * mask.a * _alpha) * tint;
)";

// The channels of the texture tell which colour goes where.
constexpr const char* ThreeColours = R"(
    vec4 areas = Read(_MainTex, uv) * Read(_Tex1, uv);
    vec3 colour = areas.r * _Tex1_Color.rgb + areas.g * _Tex2_Color.rgb + areas.b * _Tex3_Color.rgb;
    return vec4(colour, areas.a) * tint;
)";

constexpr const char* Cover = R"(
    return Read(_MainTex, uv) * Faded(_Color) * tint * smoothstep(_Position - 0.005, _Position + 0.005, uv.x);
)";

constexpr const char* Map = R"(
    return Read(_MainTex, uv) * Read(_Tex_Map, uv) * tint * _alpha;
)";

constexpr const char* Printed = R"(
    vec4 ground = Read(_MainTex, uv) * Faded(_Color);
    vec4 text = Read(_TextTexture, uv);
    return (text + ground * (1.0 - text.a)) * tint;
)";

// The texture is thrown onto the surface from the camera whose matrices are given.
constexpr const char* Projected = R"(
    vec4 seen = _CameraVP * vec4(world, 1);
    vec2 at = seen.xy / seen.w * 0.5 + 0.5;
    vec4 colour = Read(_MainTex, at);
#ifdef _HIGHQUALITY_ON
    colour.rgb *= 0.96 + 0.08 * Noise(at * 300.0);
#endif
    return colour * Faded(_Color) * tint;
)";

// The opacity travels in red.
constexpr const char* Rune = R"(
    return Read(_MainTex, uv) * Faded(_TintColor) * tint * _Color.r;
)";

}  // namespace ShaderCode
