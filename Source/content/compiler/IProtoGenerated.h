#pragma once
// Generated content isn't in any source file. The compiler makes it from other content as soon as that is there. Its
// description calls b.Instance(…) and b.GeneratedFrom(…).
#include "content/Names.h"
#include "content/ProtoIdentifiable.h"

namespace Brackwen::Sim::Proto {

class IProtoGenerated {
public:
    virtual ~IProtoGenerated() = default;
    // The dependencies come in the order in which the description names them.
    virtual void InitFromDependencies(const std::vector<Ref<ProtoIdentifiable>>& dependencies) = 0;
};

} // namespace Brackwen::Sim::Proto
