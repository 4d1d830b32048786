/*
 * Does the arithmetic behind the geometry types: rotations as quaternions, column-major matrices,
 * blends, tests of boxes and rays, and curves through keys. In a product of rotations or matrices
 * the right factor acts first, and Euler and EulerAngles rest on that order. A vector too short to
 * have a direction becomes zero, which the functions that build rotations check for. Apart from
 * the constant curves at the end nothing is shared: each function works on its arguments alone.
 */
#include "base/Math.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <numbers>

namespace {

// Sines are taken in double precision: the last digit of the single ones differs between machines.
constexpr double RadiansPerDegree = std::numbers::pi / 180;

// Brings an angle into 0 up to, but not including, 360: -90 becomes 270. A tiny negative angle
// plus 360 rounds to 360 as a float, which the last line turns into 0. Only one turn is added, so
// the angle must not lie below -360.
float Degrees(double radians) {
    double degrees = radians / RadiansPerDegree;
    auto result = static_cast<float>(degrees < 0 ? degrees + 360 : degrees);
    return result >= 360 ? 0 : result;
}

// The rotation that turns the axes of the world into these.
Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
    // The largest of the four parts comes first, so that nothing is divided by almost zero.
    float trace = right.x + up.y + forward.z;
    // Each case gives the quaternion times four times its largest part; normalizing takes that
    // factor away. A half turn about y has right (-1, 0, 0) and forward (0, 0, -1): the trace is
    // -1, and the third case gives (0, 4, 0, 0), which becomes (0, 1, 0, 0). The axes must be at
    // right angles and of length 1.
    Quaternion q;
    if (trace > 0)
        q = {up.z - forward.y, forward.x - right.z, right.y - up.x, 1 + trace};
    else if (right.x >= up.y && right.x >= forward.z)
        q = {1 + right.x - up.y - forward.z, right.y + up.x, forward.x + right.z, up.z - forward.y};
    else if (up.y >= forward.z)
        q = {right.y + up.x, 1 + up.y - right.x - forward.z, up.z + forward.y, forward.x - right.z};
    else
        q = {forward.x + right.z, up.z + forward.y, 1 + forward.z - right.x - up.y, right.y - up.x};
    return q.Normalized();
}

}  // namespace

Vector3 Vector3::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vector3::Zero;
}

int RoundToInt(float value) {
    return static_cast<int>(std::lrint(value));
}

std::optional<Colour> Colour::Parse(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return std::nullopt;
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    // Six digits get an opaque alpha behind them: "#FF8000" becomes 0xFF8000FF, so that the same
    // shifts split both forms.
    if (text.size() == 7)
        value = value << 8 | 0xff;
    auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
    return Colour{part(24), part(16), part(8), part(0)};
}

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

// Short form of q * v * inverse(q), which holds only for a rotation of length 1.
Vector3 operator*(const Quaternion& rotation, const Vector3& v) {
    Vector3 axis(rotation.x, rotation.y, rotation.z);
    Vector3 turn = 2 * Cross(axis, v);
    return v + rotation.w * turn + Cross(axis, turn);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    double half = degrees * RadiansPerDegree / 2;
    Vector3 part = axis.Normalized() * static_cast<float>(std::sin(half));
    return part == Vector3::Zero ? Identity : Quaternion{part.x, part.y, part.z, static_cast<float>(std::cos(half))};
}

Quaternion Quaternion::Euler(const Vector3& degrees) {
    return AngleAxis(degrees.y, Vector3::Up) * AngleAxis(degrees.x, Vector3::Right) *
           AngleAxis(degrees.z, Vector3::Forward);
}

Vector3 Quaternion::EulerAngles() const {
    double qx = x, qy = y, qz = z, qw = w;
    // Rounding can push this a little over 1, where asin gives NaN; the branch below catches such
    // values too.
    double sinPitch = 2 * (qw * qx - qy * qz);
    // Straight up or down, roll and yaw turn about the same axis: all of it is taken as yaw.
    if (std::abs(sinPitch) > 0.999999) {
        double yaw = 2 * std::atan2(qy, qw);
        return {Degrees(std::copysign(std::numbers::pi / 2, sinPitch)),
                Degrees(std::remainder(yaw, 2 * std::numbers::pi)), 0};
    }
    return {Degrees(std::asin(sinPitch)), Degrees(std::atan2(2 * (qw * qy + qx * qz), 1 - 2 * (qx * qx + qy * qy))),
            Degrees(std::atan2(2 * (qw * qz + qx * qy), 1 - 2 * (qx * qx + qz * qz)))};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    Vector3 ahead = forward.Normalized();
    if (ahead == Vector3::Zero)
        return Identity;
    // With these axes up x ahead points right: (0, 1, 0) x (0, 0, 1) = (1, 0, 0). `up` need not be
    // at right angles to `forward`, since the final up is made anew from the other two.
    Vector3 right = Cross(up, ahead).Normalized();
    // Looking along `up` leaves the roll open.
    if (right == Vector3::Zero)
        right = Cross(Vector3::Up, ahead).Normalized();
    if (right == Vector3::Zero)
        right = Vector3::Right;
    return FromAxes(right, Cross(ahead, right), ahead);
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 result;
    for (int column = 0; column < 4; column++) {
        for (int row = 0; row < 4; row++) {
            float sum = 0;
            for (int i = 0; i < 4; i++)
                sum += a.m[4 * i + row] * b.m[4 * column + i];
            result.m[4 * column + row] = sum;
        }
    }
    return result;
}

Vector3 Matrix4::TransformPoint(const Vector3& p) const {
    return TransformDirection(p) + Vector3(m[12], m[13], m[14]);
}

Vector3 Matrix4::TransformDirection(const Vector3& d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Matrix4 Matrix4::Inverse() const {
    // Each line holds a line of this matrix and one of the identity. Once the first half has become the identity, the
    // second half is the inverse.
    std::array<std::array<double, 8>, 4> lines{};
    // Four values in a row are a column of this matrix, so the work is done on its transpose. The
    // inverse comes out transposed too, and storing it the same way sets it right.
    for (size_t i = 0; i < 4; i++) {
        std::copy(m + 4 * i, m + 4 * i + 4, lines[i].begin());
        lines[i][4 + i] = 1;
    }

    for (size_t i = 0; i < 4; i++) {
        // The largest value left in the column becomes the divisor, which keeps rounding errors
        // small. If even that is zero, the matrix has no inverse.
        std::swap(lines[i], *std::max_element(lines.begin() + i, lines.end(), [&](const auto& a, const auto& b) {
                      return std::abs(a[i]) < std::abs(b[i]);
                  }));
        double scale = lines[i][i];
        if (scale == 0)
            return {.m = {}};
        for (double& value : lines[i])
            value /= scale;
        for (size_t other = 0; other < 4; other++) {
            // Copied first, because the loop below changes lines[other][i] itself.
            double part = other == i ? 0 : lines[other][i];
            for (size_t k = 0; k < 8; k++)
                lines[other][k] -= part * lines[i][k];
        }
    }

    Matrix4 result;
    for (size_t i = 0; i < 16; i++)
        result.m[i] = static_cast<float>(lines[i / 4][4 + i % 4]);
    return result;
}

// The columns are the turned and stretched axes, then the position: a point is scaled first, then
// turned, then moved.
Matrix4 Matrix4::FromPose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    Vector3 x = rotation * Vector3::Right * scale.x;
    Vector3 y = rotation * Vector3::Up * scale.y;
    Vector3 z = rotation * Vector3::Forward * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

// Without the case for 1, rounding could miss the end: from 1e8 to 1, b - a becomes -1e8 and the
// sum 0.
float Lerp(float a, float b, float t) {
    // The end is met exactly.
    return t >= 1 ? b : a + (b - a) * std::max(t, 0.0f);
}

Vector2 Lerp(Vector2 a, Vector2 b, float t) {
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t)};
}

Vector3 Lerp(const Vector3& a, const Vector3& b, float t) {
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t), Lerp(a.z, b.z, t)};
}

Colour Lerp(const Colour& a, const Colour& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
    if (t <= 0 || t >= 1)
        return t <= 0 ? a : b;
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // Both signs of a quaternion are the same rotation; this one lies on the shorter way.
    float sign = cosine < 0 ? -1.0f : 1.0f;
    // Rounding can bring the cosine over 1, where acos gives NaN.
    double angle = std::acos(std::min(std::abs(cosine), 1.0f));
    float fromA = 1 - t, fromB = t;
    if (angle > 1e-3) {
        // These weights keep the turning speed even; for tiny angles plain ones do, as the sine
        // nears zero. From no rotation to 90 degrees about y the angle is 45 degrees; at t = 0.5
        // both weights are 0.5412, which gives a turn of 45 degrees.
        fromA = static_cast<float>(std::sin((1 - t) * angle) / std::sin(angle));
        fromB = static_cast<float>(std::sin(t * angle) / std::sin(angle));
    }
    fromB *= sign;
    Quaternion between{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
                       a.w * fromA + b.w * fromB};
    return between.Normalized();
}

bool Bounds::Contains(const Vector3& point) const {
    return ClosestPoint(point) == point;
}

bool Bounds::Intersects(const Bounds& other) const {
    Vector3 a = Min(), b = Max(), c = other.Min(), d = other.Max();
    return a.x <= d.x && c.x <= b.x && a.y <= d.y && c.y <= b.y && a.z <= d.z && c.z <= b.z;
}

Vector3 Bounds::ClosestPoint(const Vector3& point) const {
    Vector3 low = Min(), high = Max();
    auto within = [](float value, float from, float to) { return std::min(std::max(value, from), to); };
    return {within(point.x, low.x, high.x), within(point.y, low.y, high.y), within(point.z, low.z, high.z)};
}

// The distance counts in lengths of Direction. From height 10 straight down to an upward plane at
// height 2, plane.Distance is -2 and approach -1, which gives 8. A ray can hit from either side;
// one that starts on the plane has distance 0 and does not hit.
bool Ray::Hits(const Plane& plane, float& distance) const {
    float approach = Dot(Direction, plane.Normal);
    distance = std::abs(approach) < 1e-6f ? 0 : -(Dot(Origin, plane.Normal) + plane.Distance) / approach;
    return distance > 0;
}

float Curve::At(float time) const {
    if (Keys.empty())
        return time;
    // Keys must be sorted by time. This finds the first key later than `time`, so below from.Time
    // <= time < to.Time: `length` is not zero even where two keys share a time.
    auto next = std::upper_bound(Keys.begin(), Keys.end(), time, [](float t, const Key& key) { return t < key.Time; });
    if (next == Keys.begin() || next == Keys.end())
        return next == Keys.begin() ? Keys.front().Value : Keys.back().Value;

    const Key& from = *std::prev(next);
    const Key& to = *next;
    float length = to.Time - from.Time;
    float t = (time - from.Time) / length;
    float change = to.Value - from.Value;
    // Slopes are per unit of time, but t runs from 0 to 1 between the keys, so they are scaled by
    // the length.
    float start = from.Slope * length, end = to.Slope * length;
    return from.Value + t * (start + t * (3 * change - 2 * start - end + t * (start + end - 2 * change)));
}

// Made before the globals of other files, which may start with one of them.
#define EARLY [[gnu::init_priority(101)]]
// Having no keys, this one does not stop at 0 and 1 as the others do.
EARLY const Curve Curve::Linear;
EARLY const Curve Curve::EaseIn{{{0, 0, 0}, {1, 1, 1}}};
EARLY const Curve Curve::EaseOut{{{0, 0, 1}, {1, 1, 0}}};
EARLY const Curve Curve::EaseInOut{{{0, 0, 0}, {1, 1, 0}}};
EARLY const Curve Curve::EaseOutBack{{{0, 0, 4.70158f}, {1, 1, 0}}};
EARLY const Curve Curve::StrongEaseOut{{{0, 0, 13.80198f},
                                        {0.04670785f, 0.3973127f, 5.873408f},
                                        {0.1421811f, 0.7066917f, 2.313627f},
                                        {0.2483539f, 0.8539293f, 0.9141542f},
                                        {0.4751028f, 0.954047f, 0.264541f},
                                        {1, 1, 0.03f}}};
#undef EARLY
