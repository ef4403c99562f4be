#pragma once
// The functions that are shared by types with the same form in memory (Storage.h). One .cpp file lists those forms:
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

template<class A> void AlikeFunctions<A>::Resize(void* all, size_t count) { cOwnStorage<A>.resize(all, count); }
template<class A> size_t AlikeFunctions<A>::Count(const void* all) { return cOwnStorage<A>.elements->count(all); }
template<class A> void* AlikeFunctions<A>::First(void* all) { return cOwnStorage<A>.elements->first(all); }
template<class A>
void AlikeFunctions<A>::Walk(const void* all, void* context, void (*visit)(void*, const void*, const void*)) {
    cOwnStorage<A>.elements->walk(all, context, visit);
}
template<class A> void AlikeFunctions<A>::Add(void* all, void* element, void* value) {
    cOwnStorage<A>.elements->add(all, element, value);
}
template<class A> void AlikeFunctions<A>::Clear(void* all) { cOwnStorage<A>.elements->clear(all); }

template<class A> const void* AlikeFunctions<A>::Find(const void* all, const void* key) {
    return cOwnStorage<A>.elements->find(all, key);
}

} // namespace Qz::Detail
