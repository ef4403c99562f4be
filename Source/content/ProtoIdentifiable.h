#pragma once
// This is the base of every content object. An object is identified by its path, "zidor_rooms.london", and by the id
// that is computed from the path. 0 is never the id of any content.
//
//     proto->ProtoID(), proto->ProtoPath()
//     proto->ProtoName()                        // "london"
//
// Content is created once, by the compiler or from the compiled file, and then shared by all its users. It lives as
// long as its version of the content, and longer if there are still Refs to it.
#include "runtime/objects/Ref.h"

namespace Qz::DeferredSim {

class ProtoEntry;

class ProtoIdentifiable : public Object {
public:
    static void Describe(DescriptionOf<ProtoIdentifiable>& type);

    int32_t ProtoID() const noexcept { return _protoID; }
    const std::string& ProtoPath() const noexcept { return _protoPath; }
    // The name is what comes after the last dot of the path.
    std::string_view ProtoName() const noexcept;

    // Must be called once, by the code that creates the object.
    void SetIdentity(int32_t protoID, std::string protoPath);

private:
    friend class ProtoEntry;
    void Trace();

    int32_t _protoID = 0;
    std::string _protoPath;
    WeakRef<ProtoEntry> _entry;
};

} // namespace Qz::DeferredSim
