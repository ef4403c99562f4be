#pragma once
// For a type that has something to do when the program's types are registered. One instance is made, OnRegistered() is
// called, and the instance is dropped.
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
