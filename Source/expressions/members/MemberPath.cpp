#include "expressions/members/MemberPath.h"

#include "expressions/Conversions.h"

namespace Qz::Express {

ValueView ViewStored(const Storage& storage, const void* at, Value& scratch) {
    switch (storage.hold) {
    case Hold::InPlace: return {*storage.type, at};
    case Hold::ByRef: {
        const Object* object = storage.ref->target(at);
        return object ? ValueView(*object) : ValueView();
    }
    case Hold::Optional: {
        const void* content = storage.optional->find(at);
        return content ? ViewStored(*storage.optional->content, content, scratch) : ValueView();
    }
    case Hold::Anything: return *static_cast<const Value*>(at);
    case Hold::Weakly: break;
    }
    scratch = storage.read(at);
    return scratch;
}

namespace {

// Returns the address that must be passed to the getter. It differs from the instance's address if an interface
// declares the getter.
void* AddressForGetter(const Method& getter, const Type& declaringType, const ValueView& instance) {
    if (getter.isStatic) return nullptr;
    return const_cast<void*>(declaringType.Kind() == TypeKind::Interface ? PointerAs(declaringType, instance)
                                                                         : instance.Address());
}

ValueView CallGetter(const Method& getter, void* instance, Value& scratch) {
    if (getter.getAddress) return ViewStored(*getter.result, getter.getAddress(getter.function, instance), scratch);
    scratch = getter.call(getter.function, instance, nullptr);
    return scratch;
}

} // namespace

void MemberPath::Add(const FoundMember& member, bool isNullConditional) {
    _invoke = member.GetInvokeMethod();
    const bool isInRecord = member.field && !member.DeclaringType().IsHeldByRef();
    if (isInRecord && !_steps.empty() && !_steps.back().getter && _steps.back().storage->hold == Hold::InPlace) {
        _steps.back().offset += member.field->offset;
        _steps.back().storage = member.field->storage;
        return;
    }
    _steps.push_back({&member.GetStorage(), member.field ? nullptr : &member.property->getter, &member.DeclaringType(),
                      member.field ? member.field->offset : 0, isNullConditional});
}

ValueView MemberPath::Walk(ValueView from, Value& scratch, size_t steps) const {
    for (const Step& step : std::span(_steps).first(steps)) {
        if (from.IsEmpty() && !(step.getter && step.getter->isStatic)) {
            if (!step.isNullConditional) RaiseNullReference();
            scratch = NullConditionalResult(*step.storage);
            from = scratch;
        } else if (step.getter) {
            from = CallGetter(*step.getter, AddressForGetter(*step.getter, *step.declaringType, from), scratch);
        } else {
            from = ViewStored(*step.storage, static_cast<const std::byte*>(from.Address()) + step.offset, scratch);
        }
    }
    return from;
}

bool MemberPath::Step::TryCompute(const ValueView& instance, void* result) const {
    if (instance.IsEmpty() && !getter->isStatic) return false;
    getter->compute(getter->function, AddressForGetter(*getter, *declaringType, instance), result);
    return true;
}

bool MemberPath::TryCompute(const ValueView& from, void* result) const {
    const Step& last = _steps.back();
    if (!last.getter || !last.getter->compute) return false;
    if (_steps.size() == 1) return last.TryCompute(from, result);
    Value scratch;
    return last.TryCompute(Walk(from, scratch, _steps.size() - 1), result);
}

const Method* MemberPath::OnlyGetter(const Type& type) const noexcept {
    if (_steps.size() != 1) return nullptr;
    const Step& step = _steps[0];
    const bool isDirect = step.getter && step.getter->compute && !step.getter->isStatic && !step.isNullConditional;
    const bool acceptsAddress = step.declaringType == &type ||
                                (step.declaringType->Kind() == TypeKind::Class && type.Kind() == TypeKind::Class);
    return isDirect && acceptsAddress ? step.getter : nullptr;
}

int32_t MemberPath::OffsetInObject() const noexcept {
    if (_steps.size() != 1) return -1;
    const Step& step = _steps[0];
    const bool isPlainField = !step.getter && step.storage->hold == Hold::InPlace && step.storage->isTrivial;
    const bool isInObject = step.declaringType->Kind() == TypeKind::Class && !step.isNullConditional;
    return isPlainField && isInObject ? static_cast<int32_t>(step.offset) : -1;
}

} // namespace Qz::Express
