#pragma once

#include <cstdint>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Shader.h"

class Material;
struct ShaderNeeds;

// A shader with some of its keywords, as the graphics device runs it.
class ShaderProgram {
public:
    // CuttingOut: for surfaces that hide what lies behind them, but not where they are transparent.
    enum class Kind : uint8_t { Mixing, CuttingOut };
    // Where the plain shader finds its picture.
    enum class Source : uint8_t { Atlas, Texture };

    // Made when first asked for. The plain shader has one keyword: brightness and desaturation.
    static const ShaderProgram& Get(const Shader& shader, uint32_t keywords, Kind kind, Source source);
    // For a material, with `over` over its values.
    static const ShaderProgram& Get(const Material& material, const ShaderProperties* over, Kind kind);
    static void Clear();

    // The surface looks different at each moment.
    bool ChangesWithTime() const { return _time >= 0; }
    bool HasShadows() const { return _shadowMatrix >= 0; }

    void Use(const Matrix4& viewProjection) const;
    // `picture` takes the place of _MainTex; `over` lies over the values of the material.
    void SetProperties(const Material& material, const ShaderProperties* over, const Texture* picture) const;

private:
    static const ShaderProgram& Get(const ShaderNeeds& needs);
    explicit ShaderProgram(const ShaderNeeds& needs);

    struct Location {
        const ShaderProperty* Property;
        PropertyName Name;
        PropertyName PlacementName;
        int Value;
        int Placement;
    };
    void SetTexture(const Location& location, const Material& material, const Texture* texture) const;

    uint32_t _program = 0;
    int _viewProjection = -1;
    int _time = -1;
    int _shadowMatrix = -1;
    std::vector<Location> _locations;
};
