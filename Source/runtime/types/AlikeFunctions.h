#pragma once
// Functions that are shared by all types with the same memory layout (see Storage.h). They are instantiated once for
// each layout, in a .cpp file:
//
//     template struct Qz::Detail::AlikeFunctions<Ref<Object>>;
//     template struct Qz::Detail::AlikeFunctions<std::vector<Ref<Object>>>;
#include "runtime/types/Value.h"

namespace Qz::Detail {

template<class A> inline constexpr Storage cOwnStorage = MakeOwnStorage<A>();

template<class A> void AlikeFunctions<A>::Construct(void* at) { cOwnStorage<A>.construct(at); }
template<class A> void AlikeFunctions<A>::Copy(void* at, const void* from) { cOwnStorage<A>.copy(at, from); }
template<class A> void AlikeFunctions<A>::Assign(void* to, const void* from) { cOwnStorage<A>.assign(to, from); }
template<class A> void AlikeFunctions<A>::Destroy(void* at) noexcept { cOwnStorage<A>.destroy(at); }
template<class A> bool AlikeFunctions<A>::Equal(const void* a, const void* b) { return cOwnStorage<A>.equal(a, b); }
template<class A> int32_t AlikeFunctions<A>::Hash(const void* a) { return cOwnStorage<A>.hash(a); }
template<class A>
void AlikeFunctions<A>::Text(std::string& out, const void* a, std::string_view format, const Culture& culture) {
    cOwnStorage<A>.text(out, a, format, culture);
}

template<class A> Object* AlikeFunctions<A>::Target(const void* ref) { return cOwnStorage<A>.ref->target(ref); }

template<class A> void AlikeFunctions<A>::Resize(void* collection, size_t count) {
    cOwnStorage<A>.resize(collection, count);
}
template<class A> size_t AlikeFunctions<A>::Count(const void* collection) {
    return cOwnStorage<A>.elements->count(collection);
}
template<class A> void* AlikeFunctions<A>::First(void* collection) {
    return cOwnStorage<A>.elements->first(collection);
}
template<class A>
void AlikeFunctions<A>::Walk(const void* collection, void* context, void (*visit)(void*, const void*, const void*)) {
    cOwnStorage<A>.elements->walk(collection, context, visit);
}
template<class A> void AlikeFunctions<A>::Add(void* collection, void* element, void* value) {
    cOwnStorage<A>.elements->add(collection, element, value);
}
template<class A> void AlikeFunctions<A>::Clear(void* collection) { cOwnStorage<A>.elements->clear(collection); }

template<class A> const void* AlikeFunctions<A>::Find(const void* collection, const void* key) {
    return cOwnStorage<A>.elements->find(collection, key);
}

} // namespace Qz::Detail
