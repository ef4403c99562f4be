#pragma once
// Views of a list or dictionary that transform its elements, without copying them:
//
//     auto Names() const { return SelectList(_players, [](const Ref<Player>& p) { return p->Name(); }); }
//     auto Prices() const { return SelectDictionary(_offers, [](const Offer& o) { return o.price; }); }
//
// The function is called on every access, so the view always reflects the source. A source that is a variable must
// outlive its view; a temporary is moved into the view.
#include "core/queries/Cursors.h"

namespace Qz::Core {

template<class Held, class Selector> class SelectListOver {
public:
    SelectListOver(Held source, Selector select) : _source(std::move(source)), _select(std::move(select)) {}

    SourceIn<Held> Source() const { return _source; }
    int32_t Count() const { return CountOf(Source()); }
    decltype(auto) operator[](int32_t index) const { return _select(Source()[index]); }

    auto begin() const { return Enumerable(SelectCursor(CursorOver(Source()), _select)).begin(); }
    std::default_sentinel_t end() const { return {}; }

private:
    Held _source;
    Selector _select;
};

template<class Held, class Selector> class SelectDictionaryOver {
public:
    SelectDictionaryOver(Held source, Selector select) : _source(std::move(source)), _select(std::move(select)) {}

    SourceIn<Held> Source() const { return _source; }
    int32_t Count() const { return CountOf(Source()); }
    template<class Key> bool Contains(const Key& key) const { return Source().Contains(key); }
    template<class Key> auto TryGetValue(const Key& key) const {
        const auto* value = Source().Find(key);
        return value ? std::optional(_select(*value)) : std::nullopt;
    }
    template<class Key> decltype(auto) At(const Key& key) const { return _select(Source().At(key)); }

    auto begin() const {
        const auto project = [this](const auto& entry) { return std::pair(entry.first, _select(entry.second)); };
        return Enumerable(SelectCursor(CursorOver(Source()), project)).begin();
    }
    std::default_sentinel_t end() const { return {}; }

private:
    Held _source;
    Selector _select;
};

template<class L, class Selector> auto SelectList(L&& source, Selector select) {
    return SelectListOver(HoldSource(std::forward<L>(source)), std::move(select));
}
template<class D, class Selector> auto SelectDictionary(D&& source, Selector select) {
    return SelectDictionaryOver(HoldSource(std::forward<D>(source)), std::move(select));
}

} // namespace Qz::Core
