#pragma once
// The way from a value to one of its members, or to a member of that, ready to be walked many times.
//
//     MemberPath path;
//     path.Add(FindMember(TypeOf<Player>(), "Position"), false);
//     path.Add(FindMember(TypeOf<Vector3<float>>(), "x"), false);     // fields of records become one step
//     ValueView x = path.Walk(*player, room);
#include "expressions/members/MemberLookup.h"

namespace Qz::Express {

// What lies at an address, held as the storage says. `room` keeps it where nobody else does.
ValueView ViewStored(const Storage& storage, const void* at, Value& room);

class MemberPath {
public:
    // Of a missing instance a null-conditional step makes what Conversions.h says, where others raise.
    void Add(const FoundMember& member, bool isNullConditional);
    bool IsEmpty() const noexcept { return _steps.empty(); }

    // Gives the value where it lies; `room` keeps what was made on the way.
    ValueView Walk(const ValueView& from, Value& room) const { return Walk(from, room, _steps.size()); }
    // The same for a getter of bytes at the end, which go to `result`. False if there is none, or nothing to ask.
    bool TryCompute(const ValueView& from, void* result) const;

    const Storage& Result() const { return *_steps.back().held; }
    // Of a path that ends on a member with a delegate: what calls it.
    const Method* Invoke() const noexcept { return _invoke; }
    // Of a path to bytes within an object: how far into it they lie; -1 for all others.
    int32_t OffsetOfBytes() const noexcept;
    // Of a path that is one getter of bytes, to be called on the place where objects lie as `type`.
    const Method* OnlyGetter(const Type& type) const noexcept;

private:
    struct Step {
        const Storage* held;
        const Method* getter; // none for a field
        const Type* declaringType;
        uint32_t offset;
        bool isNullConditional;

        bool TryCompute(const ValueView& instance, void* result) const;
    };

    ValueView Walk(ValueView from, Value& room, size_t steps) const;

    std::vector<Step> _steps;
    const Method* _invoke = nullptr;
};

} // namespace Qz::Express
