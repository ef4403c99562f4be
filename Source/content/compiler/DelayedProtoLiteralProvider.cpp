#include "content/compiler/DelayedProtoLiteralProvider.h"

#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Proto {

void DelayedProtoLiteralProvider::Describe(DescriptionOf<DelayedProtoLiteralProvider>& type) {
    type.Implements<Express::IDelayedLiteralProvider>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_proto", &DelayedProtoLiteralProvider::_proto).Mark(Serialization::SerializedField());
}

std::string DelayedProtoLiteralProvider::ToString() const {
    return _protoPath.empty() ? Format("({0})", _proto.ProtoID()) : Format("{0} ({1})", _protoPath, _proto.ProtoID());
}

} // namespace Brackwen::Sim::Proto
