#pragma once
// A type that wants to be told when the program's types are registered: one instance is made, told, and dropped.
//
//     class ContentMarker : public Object, public IRegisteredType { … };   // describe it, with a constructor
#include "runtime/types/Describe.h"

namespace Qz::Serialization {

class IRegisteredType {
public:
    virtual ~IRegisteredType() = default;
    virtual void OnRegistered() = 0;
};

} // namespace Qz::Serialization
