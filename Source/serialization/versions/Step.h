#pragma once
// A step describes one place in memory that is written or read: a member, an element, a key. The writer and the direct
// loader see a version of a type as a list of steps, and go through it with one switch.
#include "runtime/types/Members.h"

namespace Qz::Serialization {

class Reader;
class Writer;
struct TypeVersionInfo;

enum class Wire : uint8_t {
    Unknown, // can't be stored: using it throws
    Bool,    // a bit: the booleans of a block share bytes
    Raw4,    // bytes as they are in memory
    Raw8,
    Raw,   // `size` bytes as they are in memory
    Coded, // by the functions in `coding`
    Text,
    Record,     // a block with the members
    Collection, // a block with the number of elements, and the elements
    Optional,   // null, or its content
    Link,       // an object the first time, then a reference to it
    WeakLink,   // the same, but null if nothing owns the object
    Anything,   // a value of any type, which the block names
    Property,   // in the form of `content`, through the property's functions
};

struct Coding {
    void (*write)(Writer& writer, const void* from);
    void (*read)(Reader& reader, void* to);
};

struct Step {
    Wire wire = Wire::Unknown;
    bool keepsObject = false;                 // a Link whose object is filled, not replaced
    uint16_t size = 0;                        // for Raw
    uint32_t offset = 0;                      // from the start of the value
    const Storage* storage = nullptr;         // how the value is held in memory
    const TypeVersionInfo* version = nullptr; // the version of the declared type
    const Coding* coding = nullptr;           // for Coded
    const Qz::Property* property = nullptr;   // for Property
    const Step* content = nullptr;            // for Optional and Property: what it contains, at offset 0
};

} // namespace Qz::Serialization
