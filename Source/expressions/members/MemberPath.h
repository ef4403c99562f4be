#pragma once
// The path from a value to one of its members, such as `player.Position.x`: looked up once, then followed many times.
//
//     MemberPath path;
//     path.Add(FindMember(TypeOf<Player>(), "Position"), false);
//     path.Add(FindMember(TypeOf<Vector3<float>>(), "x"), false);     // fields of records become one step
//     ValueView x = path.Walk(*player, scratch);
#include "expressions/members/MemberLookup.h"

namespace Qz::Express {

// Returns a view of the value at an address. `scratch` holds the value if it can't be viewed where it is stored.
ValueView ViewStored(const Storage& storage, const void* at, Value& scratch);

class MemberPath {
public:
    // Adds a step. If the instance is null, a null-conditional step returns the result of NullConditionalResult
    // (Conversions.h), and other steps throw.
    void Add(const FoundMember& member, bool isNullConditional);
    bool IsEmpty() const noexcept { return _steps.empty(); }

    // Follows the path and returns a view of the value where it is stored; `scratch` keeps values that were made on the
    // way.
    ValueView Walk(const ValueView& from, Value& scratch) const { return Walk(from, scratch, _steps.size()); }
    // Follows a path that ends with a getter that has a `compute` (Members.h), and writes the value's bytes to
    // `result`. Returns false if the path ends in another way, or if the instance is null.
    bool TryCompute(const ValueView& from, void* result) const;

    const Storage& Result() const { return *_steps.back().held; }
    // If the path ends on a member with a delegate: the method that calls the delegate.
    const Method* Invoke() const noexcept { return _invoke; }
    // If the path leads to a trivially copyable value inside the object that it starts from: the value's offset;
    // otherwise -1.
    int32_t OffsetOfBytes() const noexcept;
    // If the path is only a getter with a `compute`, and can be called with the address of a `type`: the getter;
    // otherwise null.
    const Method* OnlyGetter(const Type& type) const noexcept;

private:
    struct Step {
        const Storage* held;
        const Method* getter; // null for a field
        const Type* declaringType;
        uint32_t offset;
        bool isNullConditional;

        bool TryCompute(const ValueView& instance, void* result) const;
    };

    ValueView Walk(ValueView from, Value& scratch, size_t steps) const;

    std::vector<Step> _steps;
    const Method* _invoke = nullptr;
};

} // namespace Qz::Express
