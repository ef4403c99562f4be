#include "content/compiler/ContentTypes.h"

#include "content/compiler/DelayedProtoLiteralProvider.h"
#include "content/compiler/ProtoLocStringCollection.h"
#include "expressions/ExpressionTypes.h"
#include "runtime/types/Types.h"
#include "serialization/Versioning.h"

namespace Brackwen::Sim::Proto {

// Makes all types in this namespace unversioned, because content is recompiled for each build.
class UnversionedSerialization final : public Serialization::UnversionedNamespace::RegisteredType {
public:
    static void Describe(DescriptionOf<UnversionedSerialization>& type) {
        type.Implements<Serialization::IRegisteredType>();
        type.Constructor<>();
    }
};

void RegisterContentTypes() {
    Express::RegisterExpressionTypes();
    Types::Register("BrackwenSim", {&TypeOf<UnversionedSerialization>(), &TypeOf<DelayedProtoLiteralProvider>(),
                                    &TypeOf<InterpolatedLocString>(), &TypeOf<ProtoLocStringCollection>()});
}

} // namespace Brackwen::Sim::Proto
