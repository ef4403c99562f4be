#include "BrackwenSim/content/ContentTypes.h"

#include "BrackwenSim/content/DelayedProtoLiteralProvider.h"
#include "BrackwenSim/content/ProtoLocStringCollection.h"
#include "BrackwenSim/content/ProtoPreviewProxy.h"
#include "runtime/types/Types.h"
#include "serialization/Versioning.h"

namespace Brackwen::Sim::Proto {

// Content is compiled anew for each build, so its data needs no versions: nothing in this namespace does.
class UnversionedSerialization final : public Serialization::UnversionedNamespace::RegisteredType {
public:
    static void Describe(DescriptionOf<UnversionedSerialization>& type) {
        type.Implements<Serialization::IRegisteredType>();
        type.Constructor<>();
    }
};

void RegisterContentTypes() {
    Types::Register("BrackwenSim", {&TypeOf<UnversionedSerialization>(), &TypeOf<DelayedProtoLiteralProvider>(),
                                    &TypeOf<InterpolatedLocString>(), &TypeOf<ProtoLocStringCollection>(),
                                    &TypeOf<ProtoPreviewProxy>()});
}

} // namespace Brackwen::Sim::Proto
