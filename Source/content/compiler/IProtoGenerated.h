#pragma once
// Implemented by content that isn't defined in any source file. The compiler generates it from other content, once that
// content exists. The description of the generated class calls b.Instance(…) and b.GeneratedFrom(…).
#include "content/Names.h"
#include "content/ProtoIdentifiable.h"

namespace Brackwen::Sim::Proto {

class IProtoGenerated {
public:
    virtual ~IProtoGenerated() = default;
    // `dependencies` may be in a different order than in the class's description: identify them by their paths.
    virtual void InitFromDependencies(const std::vector<Ref<ProtoIdentifiable>>& dependencies) = 0;
};

} // namespace Brackwen::Sim::Proto
