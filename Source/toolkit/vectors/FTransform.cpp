#include "toolkit/vectors/FTransform.h"

#include "runtime/Exception.h"
#include "runtime/text/Format.h"

namespace Qz::Core::Math {

template<class... Parts> static int32_t FoldHashes(const Parts&... parts) {
    int32_t hash = 17;
    ((hash = hash * 29 + parts.GetHashCode()), ...);
    return hash;
}

int32_t FTransform::GetHashCode() const { return FoldHashes(Position, Rotation, Scale); }
std::string FTransform::ToString() const {
    return Format(DeviceCulture(), "P: {0} R: {1} S: {2}", Position, Rotation, Scale);
}

bool FQuaternion::Equals(const ValueView& obj) const {
    if (obj.IsEmpty() || !obj.Is<FQuaternion>()) throw ArgumentException("argument is not a FQuaternion");
    return *this == obj.As<FQuaternion>();
}
int32_t FQuaternion::GetHashCode() const { return FoldHashes(x, y, z, w); }
std::string FQuaternion::ToString() const { return Format(DeviceCulture(), "({0}, {1}, {2}, {3})", x, y, z, w); }

} // namespace Qz::Core::Math
