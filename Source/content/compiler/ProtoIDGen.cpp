#include "content/compiler/ProtoIDGen.h"

#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

int32_t ProtoIDGen::Hash() const {
    if (_hasher.Hash() == 0)
        throw Qz::InvalidOperationException(
            Qz::Format("{0} is not allowed to generate a hash of {1} because it is reserved for null", _protoPath, 0));
    return _hasher.Hash();
}

ProtoIDGen ProtoIDGen::AppendNode(std::string_view nodeName) const {
    return _protoPath.empty() ? ProtoIDGen(std::string(nodeName)) : Append('.' + std::string(nodeName));
}

ProtoIDGen ProtoIDGen::Append(std::string_view partialPath) const {
    ProtoIDGen longer(*this);
    longer._protoPath += partialPath;
    longer._hasher.Combine(partialPath);
    return longer;
}

} // namespace Brackwen::Sim::Proto
