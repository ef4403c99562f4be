#pragma once
// Content that isn't written, but made of other content when that is there: b.Instance(…) and b.GeneratedFrom(…).
#include "content/Names.h"
#include "content/ProtoIdentifiable.h"

namespace Brackwen::Sim::Proto {

class IProtoGenerated {
public:
    virtual ~IProtoGenerated() = default;
    // In the order in which the class names them.
    virtual void InitFromDependencies(const std::vector<Ref<ProtoIdentifiable>>& dependencies) = 0;
};

} // namespace Brackwen::Sim::Proto
