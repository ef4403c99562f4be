#include "simulation/PersistenceID.h"

#include "core/hashing/FNVHasher.h"
#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void PersistenceID::Describe(DescriptionOf<PersistenceID>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_id", &PersistenceID::_id).Mark(Serialization::SerializedField());
    type.Field("_name", &PersistenceID::_name).Mark(Serialization::SerializedField());
    type.Property("IsRootID", &PersistenceID::IsRootID);
    type.Method<PersistenceID (PersistenceID::*)(int32_t) const>("MakeChild", &PersistenceID::MakeChild, {"index"});
}

static uint32_t HashName(std::string_view name) {
    return static_cast<uint32_t>(Core::Hashing::HashingExt::FNVHash(name));
}

PersistenceID::PersistenceID(std::string name) : _id(MakeFullID(HashName(name))), _name(std::move(name)) {}

PersistenceID PersistenceID::MakeChild(int32_t index) const {
    return {MakeFullID(GetNamePart(_id), Flags::ChildIndex, static_cast<uint32_t>(index)), _name};
}

PersistenceID PersistenceID::MakeChild(std::string_view childName) const {
    return {MakeFullID(GetNamePart(_id), Flags::ChildNamed, HashName(childName)), Format("{0}/{1}", _name, childName)};
}

std::string PersistenceID::ToString() const {
    switch (GetFlags(_id)) {
    case Flags::Root:
    case Flags::ChildNamed: return Format("{0}({1})", _id, _name);
    case Flags::ChildIndex: return Format("{0}({1})[{2}]", _id, _name, GetChildPart(_id));
    }
    return "<unknownID>";
}

} // namespace Qz::DeferredSim
