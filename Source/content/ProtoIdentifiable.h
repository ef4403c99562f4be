#pragma once
// This is the base of every content object. Whoever doesn't know an object's class knows it by its path,
// "zidor_rooms.london", and by the id that comes from the path. 0 is the id of no content.
//
//     proto->ProtoID(), proto->ProtoPath()
//     proto->ProtoName()                        // "london"
//
// Content is made once, by the compiler or from the compiled file, and shared by everybody who reads it. It lives as
// long as its version of the content, or as long as somebody holds it.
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

    // Whoever makes a content object calls this, once.
    void SetIdentity(int32_t protoID, std::string protoPath);

private:
    friend class ProtoEntry;
    void Trace();

    int32_t _protoID = 0;
    std::string _protoPath;
    WeakRef<ProtoEntry> _entry;
};

} // namespace Qz::DeferredSim
