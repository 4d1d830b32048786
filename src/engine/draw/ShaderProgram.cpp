/*
 * Builds the program text for a surface out of pieces, has it compiled and feeds it its uniforms.
 * A request is boiled down to a ShaderNeeds, which is both the recipe for the fragment code and
 * the key under which the finished program is kept until Clear. The constructor looks up the
 * locations and gives each sampler its texture unit once. For drawing, Use has to come before
 * SetProperties, since uniforms go to the program in use. SetProperties walks the locations in the
 * order the constructor stored them and so arrives at the same units.
 */
#include "engine/draw/ShaderProgram.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <string>

#include <epoxy/gl.h>

#include "engine/GameTime.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/GlProgram.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Material.h"
#include "engine/draw/ShadowMap.h"

namespace {

// The attribute `page` carries the atlas page in x and the tone in y and z as 0 to 255, so 51
// arrives as 0.2. Both are flat: a layer blended between corners would no longer equal a page
// number.
constexpr const char* VertexCode = R"(#version 140
#extension GL_ARB_explicit_attrib_location : require
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 point;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 page;
uniform mat4 viewProjection;
out vec2 uv;
out vec4 tint;
out vec3 world;
flat out float layer;
flat out vec2 tone;
void main() {
    gl_Position = viewProjection * vec4(position, 1);
    uv = point;
    tint = colour;
    world = position;
    layer = page.x;
    tone = page.yz / 255.0;
}
)";

// Goes first into each fragment text, because #version must precede everything else. Read joins a
// sampler's name with _ST to find its placement: xy scales, zw shifts. A program whose code never
// reads `time` has no location for it, and that is what ChangesWithTime reports.
constexpr const char* FragmentStart = R"(#version 140
#extension GL_ARB_gpu_shader5 : enable
in vec2 uv;
in vec4 tint;
in vec3 world;
flat in float layer;
flat in vec2 tone;
out vec4 pixel;
uniform float time;
#define Read(texture_, at) texture(texture_, (at) * texture_##_ST.xy + texture_##_ST.zw)

vec4 Faded(vec4 colour) { return vec4(colour.rgb * colour.a, colour.a); }

vec4 Toned(vec4 colour, float brightness, float desaturation) {
    float grey = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    return vec4(mix(colour.rgb, vec3(grey), desaturation) * brightness, colour.a);
}

float Random(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }

float Noise(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    return mix(mix(Random(cell), Random(cell + vec2(1, 0)), part.x),
               mix(Random(cell + vec2(0, 1)), Random(cell + vec2(1, 1)), part.x), part.y);
}

// A band of light that wanders over precious cards.
float Shine(vec2 at) {
    float band = fract(at.x * 0.7 + at.y * 0.5 - time * 0.15);
    return smoothstep(0.0, 0.08, band) * smoothstep(0.2, 0.08, band) * 0.6 + 0.08 * Noise(at * 40.0 + time);
}
)";

// Averages eight comparisons on two circles, 45 degrees apart. The radii 0.002 and 0.005 are about
// 2 and 5 points of a map 1024 wide, which softens the edge of a shadow.
constexpr const char* Shadows = R"(
uniform mat4 shadowMatrix;
uniform sampler2DShadow shadowMap;

// 0 in the middle of a shadow, 1 in the light.
float Sunlight() {
    vec4 at = shadowMatrix * vec4(world, 1);
    float sum = 0.0;
    for (int i = 0; i < 8; ++i) {
        float angle = 0.785398 * float(i);
        vec2 offset = vec2(cos(angle), sin(angle)) * (i % 2 == 0 ? 0.002 : 0.005);
        sum += texture(shadowMap, vec3(at.xy + offset, at.z));
    }
    return sum / 8.0;
}
)";

// Has the same signature as the one in Shadows, so the code of a shader can call Sunlight() either
// way.
constexpr const char* NoShadows = "float Sunlight() { return 1.0; }\n";

// The defines that FragmentCode puts before this text choose the variant. With FROM_ATLAS,
// Picture() must already stand above it.
constexpr const char* Plain = R"(
#ifndef FROM_ATLAS
uniform sampler2D picture;
vec4 Picture() { return texture(picture, uv); }
#endif
#ifdef TONED
vec4 Surface() { return Toned(Picture(), tone.x, tone.y) * tint; }
#else
vec4 Surface() { return Picture() * tint; }
#endif
)";

// Atlas pages occupy consecutive units. Were one of them the unit of the shadow map, binding
// either would push out the other.
static_assert(Atlas::FirstTextureUnit + Atlas::MostPages <= ShadowMap::TextureUnit);

// A processor draws one surface after another and simply takes the page of each. Others draw several at once, and their
// programs may only name pages that are known in advance.
std::string AtlasPicture() {
    std::string text = "uniform sampler2D atlas[" + std::to_string(Atlas::MostPages) + "];\nvec4 Picture() {\n";
    if (GraphicsDevice::Current().IsSoftware)
        return text + "return texture(atlas[int(layer)], uv);\n}\n";
    // A small whole number is exact in a float, so == is enough here. Page 0 has no test of its
    // own: it is what remains after the loop.
    for (int page = 1; page < Atlas::MostPages; ++page) {
        std::string number = std::to_string(page);
        text += "if (layer == " + number + ".0) return texture(atlas[" + number + "], uv);\n";
    }
    return text + "return texture(atlas[0], uv);\n}\n";
}

constexpr const char* MixingEnd = "void main() { pixel = Surface(); }\n";
// Without the discard, a transparent pixel would still write its depth and hide what lies behind
// it. An alpha of 0.04 is dropped, one of 0.05 stays.
constexpr const char* CuttingOutEnd = R"(
void main() {
    vec4 colour = Surface();
    if (colour.a < 0.05)
        discard;
    pixel = colour;
}
)";

// While all of them are 0, time changes nothing.
constexpr const char* Motions[] = {"_PremiumSwitch", "_Tex1_Scroll", "_Tex2_Scroll", "_Tex3_Scroll"};

bool IsMotion(std::string_view property) {
    return std::ranges::find(Motions, property) != std::end(Motions);
}

// The answer becomes part of the program's key, so a material that starts to move gets another
// program instead of a changed one. A property without a value counts as still, and a vector only
// when all four of its numbers are 0.
bool IsStill(const Material& material, const ShaderProperties* over) {
    static const std::vector<PropertyName> names(std::begin(Motions), std::end(Motions));
    return std::ranges::all_of(names, [&](PropertyName name) {
        const auto* value = material.Find(name, over);
        return !value || value->Vector == Vector4();
    });
}

// A processor computes what a value of 0 switches off, unless it knows that beforehand.
std::string Declarations(const Shader& shader, uint32_t keywords, bool isStill) {
    std::string text;
    for (size_t i = 0; i < shader.Keywords.size(); ++i) {
        // Bit i stands for Keywords[i]: 5, which is 101 in binary, defines the first and the
        // third.
        if (keywords & 1u << i)
            text += "#define " + std::string(shader.Keywords[i]) + "\n";
    }
    for (const ShaderProperty& property : shader.Properties) {
        std::string name = property.Name;
        // The constant keeps the name and type of the uniform, so the shader's code compiles
        // unchanged. It has no location, and the constructor therefore leaves the property out of
        // _locations.
        if (isStill && IsMotion(name)) {
            text += property.Kind == PropertyKind::Float ? "const float " + name + " = 0.0;\n"
                                                         : "const vec4 " + name + " = vec4(0);\n";
            continue;
        }
        switch (property.Kind) {
            case PropertyKind::Float:
                text += "uniform float " + name + ";\n";
                break;
            case PropertyKind::Vector:
                text += "uniform vec4 " + name + ";\n";
                break;
            case PropertyKind::Texture:
            case PropertyKind::Pattern:
                // The second uniform is the placement that the macro Read expects beside each
                // sampler.
                text += "uniform sampler2D " + name + ";\nuniform vec4 " + name + "_ST;\n";
                break;
            case PropertyKind::Matrix:
                text += "uniform mat4 " + name + ";\n";
                break;
        }
    }
    return text;
}

}  // namespace

// What makes a program.
struct ShaderNeeds {
    // Compared by address, and the programs also keep pointers to its properties. The shader must
    // therefore stay in place as long as its programs exist.
    const ::Shader* Shader;
    uint32_t Keywords;
    ShaderProgram::Kind Kind;
    ShaderProgram::Source Source;
    bool HasShadows;
    bool IsStill;
    // Orders the keys of the map by all members. Whatever else comes to influence the program text
    // has to be a member too, or two different programs would share one entry.
    friend auto operator<=>(const ShaderNeeds&, const ShaderNeeds&) = default;
};

static std::map<ShaderNeeds, std::unique_ptr<ShaderProgram>>& Programs() {
    static auto& programs = *new std::map<ShaderNeeds, std::unique_ptr<ShaderProgram>>;
    return programs;
}

// GLSL wants a function declared before its use, which fixes the order: helpers, Sunlight,
// Picture, Surface, main.
static std::string FragmentCode(const ShaderNeeds& needs) {
    std::string text = std::string(FragmentStart) + (needs.HasShadows ? Shadows : NoShadows);
    if (!needs.Shader->IsPlain()) {
        // Shader::Code is only the body of Surface(), so the declarations have to stand outside,
        // before it.
        text += Declarations(*needs.Shader, needs.Keywords, needs.IsStill) + "vec4 Surface() {\n" + needs.Shader->Code +
                "}\n";
    } else {
        text += needs.Source == ShaderProgram::Source::Atlas ? "#define FROM_ATLAS\n" + AtlasPicture() : "";
        text += needs.Keywords ? "#define TONED\n" : "";
        text += Plain;
    }
    return text + (needs.Kind == ShaderProgram::Kind::Mixing ? MixingEnd : CuttingOutEnd);
}

const ShaderProgram& ShaderProgram::Get(const ShaderNeeds& needs) {
    // This puts in an empty pointer for a new key. If the constructor throws, the entry stays
    // empty and the next request tries again.
    auto& program = Programs()[needs];
    if (!program)
        program.reset(new ShaderProgram(needs));
    return *program;
}

const ShaderProgram& ShaderProgram::Get(const Shader& shader, uint32_t keywords, Kind kind, Source source) {
    // There is no material to ask here, so the program has no shadows and its motions are fixed at
    // 0.
    return Get(ShaderNeeds{&shader, keywords, kind, source, false, true});
}

const ShaderProgram& ShaderProgram::Get(const Material& material, const ShaderProperties* over, Kind kind) {
    const Shader& shader = material.GetShader();
    // A processor reads the shadows also where a condition leaves them out.
    bool hasShadows = shader.IsLit && ShadowMap::IsOn();
    // Whether shadows are on is read at this moment, so ShadowMap::Draw must have run for the
    // frame before programs are chosen.
    return Get(ShaderNeeds{&shader, material.Keywords(), kind, Source::Texture, hasShadows, IsStill(material, over)});
}

// References that Get has returned are invalid afterwards.
void ShaderProgram::Clear() {
    Programs().clear();
}

ShaderProgram::ShaderProgram(const ShaderNeeds& needs)
    : _program(MakeProgram(VertexCode, FragmentCode(needs), needs.Shader->Name)) {
    // A location is -1 when the finished program doesn't use the uniform. OpenGL ignores values
    // set at -1, so the calls below need no checks.
    _viewProjection = glGetUniformLocation(_program, "viewProjection");
    _time = glGetUniformLocation(_program, "time");
    _shadowMatrix = glGetUniformLocation(_program, "shadowMatrix");
    // glUniform calls act on the program in use, so this comes before the samplers get their
    // units.
    glUseProgram(_program);
    glUniform1i(glGetUniformLocation(_program, "shadowMap"), ShadowMap::TextureUnit);
    for (int page = 0; page < Atlas::MostPages; ++page) {
        std::string name = "atlas[" + std::to_string(page) + "]";
        glUniform1i(glGetUniformLocation(_program, name.c_str()), Atlas::FirstTextureUnit + page);
    }
    // Only samplers that the program really uses take a unit. If the second of three is unused,
    // the first gets unit 0 and the third unit 1. SetProperties has to count in the same way.
    int unit = 0;
    for (const ShaderProperty& property : needs.Shader->Properties) {
        PropertyName placement(std::string(property.Name) + "_ST");
        Location location{&property, property.Name, placement, glGetUniformLocation(_program, property.Name),
                          glGetUniformLocation(_program, placement.Text().c_str())};
        if (location.Value < 0)
            continue;
        if (property.Kind == PropertyKind::Texture || property.Kind == PropertyKind::Pattern)
            glUniform1i(location.Value, unit++);
        _locations.push_back(location);
    }
}

void ShaderProgram::Use(const Matrix4& viewProjection) const {
    glUseProgram(_program);
    glUniformMatrix4fv(_viewProjection, 1, GL_FALSE, viewProjection.m);
    if (_shadowMatrix >= 0)
        ShadowMap::Bind(_shadowMatrix);
    // Shaders count in floats, which are too coarse after days. After so many seconds the shine of precious cards is
    // where it began: a whole number of its bands has passed, and of the waves of a sine.
    constexpr double Round = 1420;
    // The remainder is taken in double, before precision is lost to float. In 1420 seconds 1420 *
    // 0.15 = 213 bands pass, and 226 turns of 2 pi come to almost exactly 1420.
    if (_time >= 0)
        glUniform1f(_time, static_cast<float>(std::fmod(GameTime::ExactNow(), Round)));
}

// Expects Use to have been called on this program. Each location is written every time, with the
// property's default where no value is found, so nothing remains from the material drawn before.
void ShaderProgram::SetProperties(const Material& material, const ShaderProperties* over,
                                  const Texture* picture) const {
    static const PropertyName MainTexture("_MainTex");
    GLenum unit = GL_TEXTURE0;
    for (const Location& location : _locations) {
        const auto* value = material.Find(location.Name, over);
        Vector4 vector = value ? value->Vector : location.Property->Default;
        switch (location.Property->Kind) {
            case PropertyKind::Float:
                glUniform1f(location.Value, vector.x);
                break;
            case PropertyKind::Vector:
                glUniform4f(location.Value, vector.x, vector.y, vector.z, vector.w);
                break;
            case PropertyKind::Matrix:
                glUniformMatrix4fv(location.Value, 1, GL_FALSE,
                                   value && !value->Matrix.empty() ? value->Matrix.front().m : Matrix4().m);
                break;
            case PropertyKind::Texture:
            case PropertyKind::Pattern:
                // Moves on for each sampler, even one without a texture, to keep in step with the
                // units given out in the constructor.
                glActiveTexture(unit++);
                SetTexture(location, material,
                           picture && location.Name == MainTexture ? picture
                           : value                                 ? value->Texture.Get()
                                                                   : nullptr);
                break;
        }
    }
    // The active unit is global state of OpenGL; unit 0 is what ShadowMap leaves behind as well.
    glActiveTexture(GL_TEXTURE0);
}

// A missing texture is replaced by white, which leaves colours unchanged when multiplied. The
// placement comes from the material's own values, not from those laid over it.
void ShaderProgram::SetTexture(const Location& location, const Material& material, const Texture* texture) const {
    const auto* placement = material.Properties().Find(location.PlacementName);
    DeviceTextures::Bind(texture ? *texture : *Texture::White(),
                         placement || location.Property->Kind == PropertyKind::Pattern);
    // Without a placement, scale 1 and shift 0 leave the point as it is. With {2, 2, 0.5, 0}, the
    // point (0.25, 0.25) is read at (1, 0.5).
    Vector4 place = placement ? placement->Vector : Vector4{1, 1, 0, 0};
    glUniform4f(location.Placement, place.x, place.y, place.z, place.w);
}
