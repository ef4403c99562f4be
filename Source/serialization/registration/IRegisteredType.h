#pragma once
// Interface for types that run code during type registration. The registration creates one instance of each type, calls
// OnRegistered() and destroys the instance.
//
//     class ContentMarker : public Object, public IRegisteredType { … };   // must describe a default constructor
#include "runtime/types/Describe.h"

namespace Qz::Serialization {

class IRegisteredType {
public:
    virtual ~IRegisteredType() = default;
    virtual void OnRegistered() = 0;
};

} // namespace Qz::Serialization
