#pragma once

#include <cmath>
#include <optional>
#include <string_view>
#include <vector>

// Plain values of geometry. The world is left-handed: x right, y up, z away from the local player.

struct Vector2 {
    float x = 0, y = 0;

    friend bool operator==(const Vector2&, const Vector2&) = default;
    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
    friend Vector2 operator*(float s, Vector2 a) { return a * s; }
    friend Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    float Length() const { return std::sqrt(x * x + y * y); }
    Vector2 ScaledBy(Vector2 b) const { return {x * b.x, y * b.y}; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    Vector3() = default;
    constexpr Vector3(float x_, float y_, float z_ = 0) : x(x_), y(y_), z(z_) {}
    explicit Vector3(Vector2 v, float z_ = 0) : x(v.x), y(v.y), z(z_) {}

    explicit operator Vector2() const { return {x, y}; }
    friend bool operator==(const Vector3&, const Vector3&) = default;
    friend Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator*(const Vector3& a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    friend Vector3 operator*(float s, const Vector3& a) { return a * s; }
    friend Vector3 operator/(const Vector3& a, float s) { return {a.x / s, a.y / s, a.z / s}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
    Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
    Vector3& operator*=(float s) { return *this = *this * s; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    // Zero for a vector too short to have a direction.
    Vector3 Normalized() const;
    Vector3 ScaledBy(const Vector3& b) const { return {x * b.x, y * b.y, z * b.z}; }

    static const Vector3 Zero, One, Up, Forward, Right;
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};

// Origin at the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    friend bool operator==(const Rect&, const Rect&) = default;
    Vector2 Min() const { return {x, y}; }
    Vector2 Max() const { return {x + width, y + height}; }
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    friend bool operator==(const Vector4&, const Vector4&) = default;
};

inline float Dot(const Vector3& a, const Vector3& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(const Vector3& a, const Vector3& b) {
    return (a - b).Length();
}

// A half goes to the even neighbour.
int RoundToInt(float value);

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Colour&, const Colour&) = default;
    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Colour TintedBy(const Colour& tint) const { return {r * tint.r, g * tint.g, b * tint.b, a * tint.a}; }
    // "#RRGGBB" or "#RRGGBBAA".
    static std::optional<Colour> Parse(std::string_view text);

    static const Colour White, Black, Clear;
};

inline constexpr Colour Colour::White{1, 1, 1, 1};
inline constexpr Colour Colour::Black{0, 0, 0, 1};
inline constexpr Colour Colour::Clear{0, 0, 0, 0};

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    friend bool operator==(const Quaternion&, const Quaternion&) = default;
    friend Quaternion operator*(const Quaternion& a, const Quaternion& b);
    friend Vector3 operator*(const Quaternion& rotation, const Vector3& v);
    // Of a rotation, whose length is 1.
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    // With the length 1; no rotation for one without length.
    Quaternion Normalized() const;

    // Degrees: roll about z, then pitch about x, then yaw about y; read back as 0 to 360.
    static Quaternion Euler(const Vector3& degrees);
    Vector3 EulerAngles() const;
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    // No rotation for a zero vector.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3(0, 1, 0));

    static const Quaternion Identity;
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

// Column-major, for column vectors.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    friend bool operator==(const Matrix4&, const Matrix4&) = default;
    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    Vector3 TransformPoint(const Vector3& p) const;
    Vector3 TransformDirection(const Vector3& d) const;
    // All zero for a matrix that has none, such as that of an object scaled to nothing.
    Matrix4 Inverse() const;

    static Matrix4 FromPose(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
};

// Blends cap `t` to 0..1.
float Lerp(float a, float b, float t);
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
Colour Lerp(const Colour& a, const Colour& b, float t);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);

// Axis-aligned box in the world.
struct Bounds {
    Vector3 Centre;
    Vector3 Extents;

    Vector3 Min() const { return Centre - Extents; }
    Vector3 Max() const { return Centre + Extents; }
    bool Contains(const Vector3& point) const;
    bool Intersects(const Bounds& other) const;
    Vector3 ClosestPoint(const Vector3& point) const;
};

struct Plane {
    Vector3 Normal{0, 1, 0};
    float Distance = 0;

    Plane() = default;
    Plane(const Vector3& normal, const Vector3& point) : Normal(normal), Distance(-Dot(normal, point)) {}
};

struct Ray {
    Vector3 Origin;
    Vector3 Direction;

    Vector3 At(float distance) const { return Origin + Direction * distance; }
    // `distance` is signed also without a hit: negative behind the ray, 0 when parallel.
    bool Hits(const Plane& plane, float& distance) const;
};

// Hermite keys: value and slope at a time.
struct Curve {
    struct Key {
        float Time = 0, Value = 0, Slope = 0;
        friend bool operator==(const Key&, const Key&) = default;
    };

    std::vector<Key> Keys;

    friend bool operator==(const Curve&, const Curve&) = default;
    // Without keys: `time` itself. Before the first and after the last key: their values.
    float At(float time) const;

    // All from (0, 0) to (1, 1). `EaseOutBack` shoots over its goal and returns to it.
    static const Curve Linear, EaseIn, EaseOut, EaseInOut, EaseOutBack, StrongEaseOut;
};
