#pragma once
// Adds entries to an object's own dictionaries and lists, and removes them when a token is invoked.
//
//     WeakTokenExtensions::Add(this, &Shop::_offers, id, offer, removalToken);          // a Dictionary<int32_t, …>
//     WeakTokenExtensions::AddLast(this, &Shop::_guests, guest, removalToken);          // a std::list<Ref<Guest>>
//
// The token keeps neither the object nor the entries alive, and ignores entries that have already been removed. Without
// a token, the functions only add the entry.
#include "core/weak/WeakToken.h"
#include "runtime/collections/Dictionary.h"

#include <algorithm>
#include <list>

namespace Qz::Core::WeakTokenExtensions {

template<class Owner, class K, class V, class H, class E>
V& Add(std::type_identity_t<Owner>* owner, Dictionary<K, V, H, E> Owner::*dictionary,
       const std::type_identity_t<K>& key, std::type_identity_t<V> value, const Ref<WeakToken>& removalToken = {}) {
    V& added = (owner->*dictionary).Add(key, std::move(value));
    if (!removalToken) return added;
    if constexpr (Qz::Detail::IsRefLike<K>::value)
        removalToken->Add(
            {owner, key, [dictionary](Owner& self, auto& target) { (self.*dictionary).Remove(RefTo(&target)); }});
    else
        removalToken->Add({owner, [dictionary, key](Owner& self) { (self.*dictionary).Remove(key); }});
    return added;
}

// When the token is invoked, removes the first occurrence of the element from the list.
template<class Owner, class T>
void QueueRemove(std::type_identity_t<Owner>* owner, std::list<Ref<T>> Owner::*list,
                 const std::type_identity_t<Ref<T>>& element, const Ref<WeakToken>& removalToken) {
    if (!removalToken) return;
    removalToken->Add({owner, element, [list](Owner& self, T& target) {
                           auto& all = self.*list;
                           const auto at = std::find(all.begin(), all.end(), RefTo(&target));
                           if (at != all.end()) all.erase(at);
                       }});
}

template<class Owner, class T>
auto AddBefore(std::type_identity_t<Owner>* owner, std::list<Ref<T>> Owner::*list,
               typename std::list<std::type_identity_t<Ref<T>>>::iterator at,
               const std::type_identity_t<Ref<T>>& element, const Ref<WeakToken>& removalToken = {}) {
    const auto added = (owner->*list).insert(at, element);
    QueueRemove(owner, list, element, removalToken);
    return added;
}
template<class Owner, class T>
auto AddFirst(std::type_identity_t<Owner>* owner, std::list<Ref<T>> Owner::*list,
              const std::type_identity_t<Ref<T>>& element, const Ref<WeakToken>& removalToken = {}) {
    return AddBefore(owner, list, (owner->*list).begin(), element, removalToken);
}
template<class Owner, class T>
auto AddLast(std::type_identity_t<Owner>* owner, std::list<Ref<T>> Owner::*list,
             const std::type_identity_t<Ref<T>>& element, const Ref<WeakToken>& removalToken = {}) {
    return AddBefore(owner, list, (owner->*list).end(), element, removalToken);
}

} // namespace Qz::Core::WeakTokenExtensions
