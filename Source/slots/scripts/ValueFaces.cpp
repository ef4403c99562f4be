// Lets scripts calculate with vectors, colours, rectangles, matrices and curves, and copy or destroy scene objects.
#include "slots/scripts/ValueFaces.h"

#include "engine/math/Curve.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/SceneObjectFace.h"

#include <cmath>

namespace ZodaDerira2 {

static float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

// The members that Vector2 and Vector3 have in common.
template<class V, class Face> static void DescribeVector(DescriptionOf<Face>& type) {
    type.Method("__add", [](const V& a, const V& b) { return a + b; }, {"a", "b"});
    type.Method("__sub", [](const V& a, const V& b) { return a - b; }, {"a", "b"});
    type.Method("__mul", [](const V& a, float by) { return a * by; }, {"a", "by"});
    type.Method("__mul", [](float by, const V& a) { return a * by; }, {"by", "a"});
    type.Method("__div", [](const V& a, float by) { return a * (1 / by); }, {"a", "by"});
    type.Method("__unm", [](const V& a, const Value&) { return a * -1; }, {"a", "again"});
    type.Method("Dot", [](const V& a, const V& b) { return Dot(a, b); }, {"a", "b"});
    type.Method("Distance", [](const V& a, const V& b) { return std::sqrt(Dot(a - b, a - b)); }, {"a", "b"});
    type.Method("Lerp", [](const V& a, const V& b, float t) { return Lerp(a, b, std::clamp(t, 0.0f, 1.0f)); },
                {"a", "b", "t"});
    type.Property("magnitude", [](const V& self) { return std::sqrt(Dot(self, self)); });
    type.Property("normalized", [](const V& self) {
        const float length = std::sqrt(Dot(self, self));
        return length > 0 ? self * (1 / length) : self;
    });
    type.Property("zero", [] { return V(); });
}

void Vector2Face::Describe(DescriptionOf<Vector2Face>& type) {
    DescribeVector<Vec2>(type);
    type.Property("one", [] { return Vec2{1, 1}; });
    type.Property("up", [] { return Vec2{0, 1}; });
    type.Property("right", [] { return Vec2{1, 0}; });
}

void Vector3Face::Describe(DescriptionOf<Vector3Face>& type) {
    DescribeVector<Vec3>(type);
    type.Method("Cross", [](const Vec3& a, const Vec3& b) { return Cross(a, b); }, {"a", "b"});
    type.Property("one", [] { return Vec3{1, 1, 1}; });
    type.Property("up", [] { return Vec3{0, 1, 0}; });
    type.Property("right", [] { return Vec3{1, 0, 0}; });
    type.Property("forward", [] { return Vec3{0, 0, 1}; });
}

void ColorFace::Describe(DescriptionOf<ColorFace>& type) {
    type.Method("Lerp", [](const Color& a, const Color& b, float t) { return Lerp(a, b, std::clamp(t, 0.0f, 1.0f)); },
                {"a", "b", "t"});
    type.Property("white", [] { return Color{1, 1, 1, 1}; });
    type.Property("black", [] { return Color{0, 0, 0, 1}; });
    type.Property("clear", [] { return Color{0, 0, 0, 0}; });
    type.Property("red", [] { return Color{1, 0, 0, 1}; });
    type.Property("green", [] { return Color{0, 1, 0, 1}; });
    type.Property("blue", [] { return Color{0, 0, 1, 1}; });
}

void RectFace::Describe(DescriptionOf<RectFace>& type) {
    type.Method("__new",
                [](float x, float y, float width, float height) {
                    return Rect{{x, y}, {width, height}};
                },
                {"x", "y", "width", "height"});
    type.Property(
        "x", [](const Rect& self) { return self.min.x; }, [](Rect& self, float value) { self.min.x = value; });
    type.Property(
        "y", [](const Rect& self) { return self.min.y; }, [](Rect& self, float value) { self.min.y = value; });
    type.Property(
        "width", [](const Rect& self) { return self.size.x; }, [](Rect& self, float value) { self.size.x = value; });
    type.Property(
        "height", [](const Rect& self) { return self.size.y; }, [](Rect& self, float value) { self.size.y = value; });
    type.Property("center", [](const Rect& self) { return self.Center(); });
    type.Method("Contains", [](const Rect& self, const Vec2& point) { return self.Contains(point); },
                {"self", "point"});
}

void MatrixFace::Describe(DescriptionOf<MatrixFace>& type) {
    type.Method("MultiplyPoint",
                [](const Matrix& self, const Vec3& p) {
                    return (self * Vec4{p.x, p.y, p.z, 1}).Xyz();
                },
                {"self", "point"});
    type.Method("MultiplyVector",
                [](const Matrix& self, const Vec3& v) {
                    return (self * Vec4{v.x, v.y, v.z, 0}).Xyz();
                },
                {"self", "vector"});
}

void CurveFace::Describe(DescriptionOf<CurveFace>& type) {
    type.Method("Evaluate", [](const Curve& self, float time) { return self.At(time); }, {"self", "time"});
    type.Property("length", [](const Curve& self) { return static_cast<int32_t>(self.keys.size()); });
}

void GuidFace::Describe(DescriptionOf<GuidFace>& type) {
    type.Property("Empty", [] { return 0; });
}

void ObjectFace::Describe(DescriptionOf<ObjectFace>& type) {
    type.Method("Destroy", &Destroy, {"object"});
    type.Method("Instantiate",
                [](const Ref<SceneObject>& object, const Ref<SceneObject>& parent) {
                    SceneObject& under = parent ? *parent : SlotGame::Of(*object).Root();
                    CheckObjectLimits(under, object.Get());
                    return object->Instantiate(&under);
                },
                {"object", "parent"});
}

} // namespace ZodaDerira2
