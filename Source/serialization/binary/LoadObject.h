#pragma once
// All loaded parts of one value, for a type whose values are created from all their parts together, not filled member
// by member (SerializedType::Load in Markup.h).
//
//     static Price Load(const LoadObject& parts) { return Price(parts.Get<int32_t>(0), parts.Get<std::string>(1)); }
//
// The parts come in the order in which they are stored: see versions/MemberVersionInfo.h.
#include "serialization/versions/TypeVersionInfo.h"

namespace Qz::Serialization {

class LoadObject {
public:
    LoadObject(const TypeVersionInfo& version, std::vector<Value> parts)
        : _version(&version), _parts(std::move(parts)) {}

    const TypeVersionInfo& SerializedType() const noexcept { return *_version; }
    const Type& GetType() const noexcept { return *_version->type; } // the type of the object to be made

    int32_t Count() const noexcept { return static_cast<int32_t>(_parts.size()); }
    const Value& operator[](size_t index) const { return _parts.at(index); }
    template<class T> T Get(size_t index) const { return _parts.at(index).As<T>(); }

private:
    const TypeVersionInfo* _version;
    std::vector<Value> _parts;
};

} // namespace Qz::Serialization
