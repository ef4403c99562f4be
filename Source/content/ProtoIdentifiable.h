#pragma once
// The base class of all content objects. An object is identified by its path, such as "zidor_rooms.london", and by an
// id that is computed from the path. The id is never 0.
//
//     proto->ProtoID(), proto->ProtoPath()
//     proto->ProtoName()                        // "london"
//
// Content objects are created once, by the compiler or from the compiled file, and then shared. An object lives as long
// as its version of the content, or longer if there are still Refs to it.
#include "runtime/objects/Ref.h"

namespace Qz::DeferredSim {

class ProtoEntry;

class ProtoIdentifiable : public Object {
public:
    static void Describe(DescriptionOf<ProtoIdentifiable>& type);

    int32_t ProtoID() const noexcept { return _protoID; }
    const std::string& ProtoPath() const noexcept { return _protoPath; }
    // Returns the part of the path after the last dot.
    std::string_view ProtoName() const noexcept;

    // Must be called once, by the code that creates the object.
    void SetIdentity(int32_t protoID, std::string protoPath);

private:
    friend class ProtoEntry;
    void AddToTrace();

    int32_t _protoID = 0;
    std::string _protoPath;
    WeakRef<ProtoEntry> _entry;
};

} // namespace Qz::DeferredSim
