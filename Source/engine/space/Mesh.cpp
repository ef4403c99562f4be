#include "engine/space/Mesh.h"

#include "engine/templates/FieldReader.h"

#include <cmath>
#include <numbers>

namespace Qz::Engine {

namespace {

struct Form {
    static void Describe(DescriptionOf<Form>& type);
    std::vector<Vec2> turned, cut;
    bool isSmooth = false;
    int32_t around = 40; // number of segments around the axis of a turned form
    float depth = 0.2f, swell = 0;
};
QZ_RECORD(Form, turned, cut, isSmooth, around, depth, swell)

using Outline = std::vector<Vec2>;

// Repeats every point, so that the surface has a sharp edge there.
Outline WithEdges(const Outline& points, bool isClosed) {
    Outline all;
    for (const Vec2 point : points) all.insert(all.end(), 2, point);
    if (isClosed) all.push_back(points.front());
    all.erase(all.begin());
    if (!isClosed) all.pop_back();
    return all;
}

// Returns a Catmull-Rom curve through the points. A point that is listed twice becomes a sharp edge.
Outline Rounded(const Outline& points, bool isClosed) {
    constexpr int cSteps = 6;
    const ptrdiff_t count = std::ssize(points);
    const auto at = [&](ptrdiff_t i) {
        return points[static_cast<size_t>(isClosed ? (i + count) % count : std::clamp<ptrdiff_t>(i, 0, count - 1))];
    };
    Outline all;
    for (ptrdiff_t i = 0; i < count - !isClosed; ++i) {
        const Vec2 from = at(i), to = at(i + 1), leaves = (to - at(i - 1)) * 0.5f, arrives = (at(i + 2) - from) * 0.5f;
        for (int step = 0; step < (from == to ? 1 : cSteps); ++step) {
            const float t = static_cast<float>(step) / cSteps, s = 1 - t;
            all.push_back(from * (s * s * (1 + 2 * t)) + leaves * (t * s * s) - arrives * (t * t * s) +
                          to * (t * t * (3 - 2 * t)));
        }
    }
    all.push_back(at(isClosed ? 0 : count - 1));
    return all;
}

Outline MakeOutline(const Form& form, const Outline& points, bool isClosed) {
    return form.isSmooth ? Rounded(points, isClosed) : WithEdges(points, isClosed);
}

// A surface that connects rings with the same number of points. Two rings at the same position form a sharp edge.
class Surface {
public:
    Surface(Mesh& mesh, size_t width) : _mesh(mesh), _width(width) {}

    void Add(Vec3 at, Vec2 uv) {
        _mesh.Vertices.push_back({at, {}, uv});
        _mesh.Extent.Add(at);
    }

    void Finish(bool isSmoothAtSeam) {
        for (size_t i = 0; i + _width < _mesh.Vertices.size(); ++i) {
            if (i % _width + 1 == _width) continue;
            AddTriangle(i, i + 1, i + _width);
            AddTriangle(i + 1, i + _width + 1, i + _width);
        }
        for (size_t row = 0; row < _mesh.Vertices.size() && isSmoothAtSeam; row += _width) SmoothSeam(row);
        for (Mesh::Vertex& vertex : _mesh.Vertices) vertex.normal = Unit(vertex.normal);
    }

private:
    void AddTriangle(size_t a, size_t b, size_t c) {
        auto& all = _mesh.Vertices;
        const Vec3 inward = Cross(all[b].at - all[a].at, all[c].at - all[a].at); // longer for larger triangles
        if (Dot(inward, inward) < 1e-16f) return;
        for (const size_t corner : {a, b, c}) {
            all[corner].normal = all[corner].normal - inward;
            _mesh.Triangles.push_back(static_cast<uint32_t>(corner));
        }
    }
    // Gives the first and last point of a ring the same normal, so that no edge is visible where they meet. If the ring
    // is a single point, all its vertices get that normal.
    void SmoothSeam(size_t row) {
        const auto ring = std::span(_mesh.Vertices).subspan(row, _width);
        const bool isPoint = ring[0].at == ring[_width / 2].at;
        Vec3 sum = ring.front().normal + ring.back().normal;
        if (isPoint)
            for (const Mesh::Vertex& vertex : ring) sum = sum + vertex.normal;
        for (size_t i = 0; i < _width; i += isPoint ? 1 : _width - 1) ring[i].normal = sum;
    }

    Mesh& _mesh;
    const size_t _width;
};

void BuildTurned(const Form& form, Mesh& mesh) {
    const Outline profile = MakeOutline(form, form.turned, false);
    const auto around = static_cast<size_t>(std::max(3, form.around));
    Surface surface(mesh, around + 1);
    for (size_t row = 0; row < profile.size(); ++row)
        for (size_t i = 0; i <= around; ++i) {
            const float part = static_cast<float>(i) / static_cast<float>(around);
            const float angle = i == around ? 0 : part * 2 * std::numbers::pi_v<float>;
            surface.Add({profile[row].x * std::sin(angle), profile[row].y, profile[row].x * -std::cos(angle)},
                        {part, static_cast<float>(row) / static_cast<float>(profile.size() - 1)});
        }
    surface.Finish(true);
}

void BuildCut(const Form& form, Mesh& mesh) {
    const Outline outline = MakeOutline(form, form.cut, true);
    Vec2 low = outline[0], high = low;
    for (const Vec2 point : outline) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    const Vec2 middle = (low + high) * 0.5f, size = high - low;
    Surface surface(mesh, outline.size());
    const auto ring = [&](float part, float z) {
        for (const Vec2 point : outline) {
            const Vec2 at = middle + (point - middle) * part;
            surface.Add({at.x, at.y, z}, {(at.x - low.x) / size.x, (at.y - low.y) / size.y});
        }
    };
    // The rings go from the middle of the back over the rim to the middle of the front. A smooth form swells like a
    // cushion.
    const int steps = form.isSmooth && form.swell != 0 ? 6 : 1;
    const auto side = [&](float sign) {
        for (int i = 0; i <= steps; ++i) {
            const float fromMiddle = static_cast<float>(sign > 0 ? i : steps - i) / static_cast<float>(steps);
            ring(fromMiddle, sign * (form.depth / 2 + form.swell * std::sqrt(1 - fromMiddle * fromMiddle)));
        }
    };
    side(1);
    ring(1, form.depth / 2);
    ring(1, form.depth / -2);
    side(-1);
    surface.Finish(form.isSmooth);
}

} // namespace

void Bounds::Add(Vec3 point) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
}

void Bounds::Add(const Bounds& other, const Matrix& toOwn) {
    if (other.IsEmpty()) return;
    for (int i = 0; i < 8; ++i)
        Add((toOwn * Vec4{i & 1 ? other.low.x : other.high.x, i & 2 ? other.low.y : other.high.y,
                          i & 4 ? other.low.z : other.high.z, 1})
                .Xyz());
}

Ref<Mesh> Mesh::Read(const std::string& json) {
    Form form;
    FieldReader().Read(Place(TypeOf<Form>(), &form), JsonValue::Parse(json).As<JsonObject>());
    if ((form.turned.size() < 2) == (form.cut.size() < 3))
        throw FormatException(
            "A mesh needs either \"turned\" with at least two points, or \"cut\" with at least three.");
    const Ref<Mesh> mesh = New<Mesh>();
    if (form.cut.empty())
        BuildTurned(form, *mesh);
    else
        BuildCut(form, *mesh);
    return mesh;
}

} // namespace Qz::Engine
