#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"

namespace Qz::Core::Math {

template<class V> void DescribeVector(TypeDescription& type) {
    using T = typename V::Element;
    type.Property("Zero", [] { return V::Zero; });
    type.Property("One", [] { return V::One; });
    type.Property("UnitX", [] { return V::UnitX; });
    type.Property("UnitY", [] { return V::UnitY; });
    if constexpr (requires { V::UnitZ; }) {
        type.Property("UnitZ", [] { return V::UnitZ; });
        type.Method<V (V::*)(const V&) const>("Cross", &V::Cross, {"rhs"});
        type.Method<V (*)(const V&, const V&)>("Cross", &V::Cross, {"lhs", "rhs"});
    } else {
        type.Property("RotateLeft", &V::RotateLeft);
        type.Property("RotateRight", &V::RotateRight);
    }
    type.Method<T (V::*)(const V&) const>("Dot", &V::Dot, {"rhs"});
    type.Method<T (*)(const V&, const V&)>("Dot", &V::Dot, {"lhs", "rhs"});
    type.Method("Projection", &V::Projection, {"source", "target"});
    type.Method("LenSquared", &V::LenSquared);
    type.Method("Len", &V::Len);
    type.Method("FLen", &V::FLen);
    type.Method("WithinTolerance", &V::WithinTolerance, {"other", "tolerance"});
    type.Method("CompareTo", &V::CompareTo, {"v"});
}

#define QZ_DESCRIBE_VECTORS_OF(T)                                                                                      \
    template void DescribeVector<Vector2<T>>(TypeDescription&);                                                        \
    template void DescribeVector<Vector3<T>>(TypeDescription&);
QZ_EACH(QZ_DESCRIBE_VECTORS_OF, int16_t, int32_t, float, double, Decimal, FixedPointNumber)

} // namespace Qz::Core::Math
