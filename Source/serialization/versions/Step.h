#pragma once
// Describes how one place in memory is written and read: a member, an element or a key. The writer and the direct
// loader process a type version as a list of steps.
#include "runtime/types/Members.h"

namespace Qz::Serialization {

class Reader;
class Writer;
struct TypeVersionInfo;

enum class Wire : uint8_t {
    Unknown, // not serializable: reading and writing throws
    Bool,    // one bit; booleans in the same block share bytes
    Raw4,    // four bytes, as in memory
    Raw8,
    Raw,   // `size` bytes, as in memory
    Coded, // written and read by the functions in `coding`
    Text,
    Record,     // a block with the members
    Collection, // a block with the number of elements, followed by the elements
    Optional,   // null or the contained value
    Link,       // an object, or a reference to it if it was written before
    WeakLink,   // a weak reference: like Link, or null (see Writer::TrackReferences)
    Anything,   // a value of any type, in a block that contains the type
    Property,   // like `content`, but through the property's getter and setter
};

struct Coding {
    void (*write)(Writer& writer, const void* from);
    void (*read)(Reader& reader, void* to);
};

struct Step {
    Wire wire = Wire::Unknown;
    bool keepsObject = false;                 // for Link: the existing object is filled instead of replaced
    uint16_t size = 0;                        // in bytes, for Raw
    uint32_t offset = 0;                      // from the start of the enclosing value
    const Storage* storage = nullptr;         // how the value is held in memory
    const TypeVersionInfo* version = nullptr; // the version of the declared type
    const Coding* coding = nullptr;           // for Coded
    const Qz::Property* property = nullptr;   // for Property
    const Step* content = nullptr;            // for Optional and Property: the contained value, at offset 0
};

} // namespace Qz::Serialization
