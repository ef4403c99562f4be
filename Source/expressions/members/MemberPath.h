#pragma once
// A path from a value to a member, such as `player.Position.x`. It is resolved once, however often it is followed.
//
//     MemberPath path;
//     path.Add(FindMember(TypeOf<Player>(), "Position"), false);
//     path.Add(FindMember(TypeOf<Vector3<float>>(), "x"), false);     // merged with the previous step
//     ValueView x = path.Walk(*player, scratch);
#include "expressions/members/MemberLookup.h"

namespace Qz::Express {

// Returns a view of the value at an address. `scratch` holds the value if it can't be viewed in place.
ValueView ViewStored(const Storage& storage, const void* at, Value& scratch);

class MemberPath {
public:
    // Adds a step. If the instance is null, a null-conditional step returns NullConditionalResult (Conversions.h), and
    // other steps throw.
    void Add(const FoundMember& member, bool isNullConditional);
    bool IsEmpty() const noexcept { return _steps.empty(); }

    // Follows the path and returns a view of the member's value. `scratch` holds values that can't be viewed in place.
    ValueView Walk(const ValueView& from, Value& scratch) const { return Walk(from, scratch, _steps.size()); }
    // Follows the path and writes the value's bytes to `result`. Returns false if the last step isn't a getter with a
    // `compute` function (Members.h), or if the instance is null.
    bool TryCompute(const ValueView& from, void* result) const;

    const Storage& Result() const { return *_steps.back().storage; }
    // Returns the method that invokes the delegate if the path leads to a delegate, otherwise null.
    const Method* GetInvokeMethod() const noexcept { return _invoke; }
    // If the path leads to a trivially copyable value inside the object that it starts from, returns the value's offset
    // in that object, otherwise -1.
    int32_t OffsetInObject() const noexcept;
    // Returns the getter if it is the only step, has a `compute` function, and accepts the address of a `type`,
    // otherwise null.
    const Method* OnlyGetter(const Type& type) const noexcept;

private:
    struct Step {
        const Storage* storage;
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
