#include "expressions/functions/VectorExtensions.h"

#include "core/reflection/GenericMethods.h"
#include "core/vectors/Normal.h"

namespace Qz::Core::Math {

void VectorExtensions::Describe(DescriptionOf<VectorExtensions>& type) {
    const auto add = [&]<class... V>(std::type_identity<V>...) {
        (type.Method("Normal", &Normal<V>, {"v"}).Mark(Core::ExtensionMethod()), ...);
    };
    add(std::type_identity<Vector2<float>>(), std::type_identity<Vector2<double>>(),
        std::type_identity<Vector2<Decimal>>(), std::type_identity<Vector2<FixedPointNumber>>(),
        std::type_identity<Vector3<float>>(), std::type_identity<Vector3<double>>(),
        std::type_identity<Vector3<Decimal>>(), std::type_identity<Vector3<FixedPointNumber>>());
}

} // namespace Qz::Core::Math
