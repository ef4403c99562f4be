#pragma once
// The loaded members of one value, for types whose values are created after all members are loaded
// (SerializedType::Load in Markup.h).
//
//     static Price Load(const LoadObject& parts) { return Price(parts.Get<int32_t>(0), parts.Get<std::string>(1)); }
//
// Members are in serialization order (versions/MemberVersionInfo.h).
#include "serialization/versions/TypeVersionInfo.h"

namespace Qz::Serialization {

class LoadObject {
public:
    LoadObject(const TypeVersionInfo& version, std::vector<Value> parts)
        : _version(&version), _parts(std::move(parts)) {}

    const TypeVersionInfo& SerializedType() const noexcept { return *_version; }
    const Type& GetType() const noexcept { return *_version->type; } // the type of the object to create

    int32_t Count() const noexcept { return static_cast<int32_t>(_parts.size()); }
    const Value& operator[](size_t index) const { return _parts.at(index); }
    template<class T> T Get(size_t index) const { return _parts.at(index).As<T>(); }

private:
    const TypeVersionInfo* _version;
    std::vector<Value> _parts;
};

} // namespace Qz::Serialization
