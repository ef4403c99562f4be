#pragma once
// Caches one stored document for code that uses it frequently. The item can create the document if it doesn't exist.
//
//     _shop = New<CachedPersistencyItem<Shop>>(store, PersistenceID("shop"));
//     _shop->Value()->…                          // throws CacheLoadFailedException if there is none
//     if (Ref<Shop> shop; _shop->TryLoad(PersistentLoadOp::ReadOnly, shop)) …
//
// When the document is removed from the store, the item clears its cache. The next access loads the new document with
// the same id, if any.
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::DeferredSim {

class CacheLoadFailedException : public Exception {
public:
    CacheLoadFailedException(const Type& documentType, const PersistenceID& pid);
    const Type& DocumentType() const noexcept { return *_documentType; }
    const PersistenceID& PID() const noexcept { return _pid; }

private:
    const Type* _documentType;
    PersistenceID _pid;
};

template<class T> class CachedPersistencyItem : public Object {
public:
    explicit CachedPersistencyItem(Ref<IPersistencyStore> persistencyStore, const PersistenceID& pid,
                                   PersistentLoadOp defaultLoadOp = PersistentLoadOp::Writable,
                                   std::function<Document<T>()> factory = {})
        : PID(pid), _persistencyStore(std::move(persistencyStore)), _defaultLoadOp(defaultLoadOp),
          _factory(std::move(factory)) {
        _persistencyStore->OnRemoved(PID).Add({this, [](CachedPersistencyItem& self, const PersistenceID&,
                                                        PersistenceRemovalType) { self.InvalidateCache(); }});
    }

    const PersistenceID PID;

    const Ref<IPersistencyStore>& PersistencyStore() const noexcept { return _persistencyStore; }
    Core::WeakEvent<>& OnCacheInvalidated() { return _onCacheInvalidated; }

    const Document<T>& Value() { return Load(_defaultLoadOp); }
    const Document<T>& Load() { return Load(_defaultLoadOp); }
    const Document<T>& Load(PersistentLoadOp loadOp) {
        if (TryLoadAndCache(loadOp)) return _cachedValue;
        if (!_factory) throw CacheLoadFailedException(TypeOf<T>(), PID);
        Save(_factory(), PersistenceFlags::None);
        return _cachedValue;
    }
    bool TryLoad(Document<T>& value) { return TryLoad(_defaultLoadOp, value); }
    bool TryLoad(PersistentLoadOp loadOp, Document<T>& value) {
        const bool isThere = TryLoadAndCache(loadOp);
        value = isThere ? _cachedValue : Document<T>();
        return isThere;
    }
    void Save(Document<T> value, PersistenceFlags flags) {
        _persistencyStore->Save<T>(PID, value, flags);
        _cachedValue = std::move(value);
        _loadedAs = PersistentLoadOp::Writable;
    }

    bool IsLoadedAtLevel(PersistentLoadOp loadOp) const {
        return _loadedAs && (!IsReadOnlyOp(*_loadedAs) || IsReadOnlyOp(loadOp));
    }
    void InvalidateCache() {
        _cachedValue = {};
        _loadedAs.reset();
        _onCacheInvalidated.Invoke();
    }

private:
    bool TryLoadAndCache(PersistentLoadOp loadOp) {
        if (IsLoadedAtLevel(loadOp)) return true;
        Document<T> value;
        if (!_persistencyStore->TryLoad<T>(PID, loadOp, value)) return false;
        _cachedValue = std::move(value);
        _loadedAs = loadOp;
        return true;
    }

    Ref<IPersistencyStore> _persistencyStore;
    PersistentLoadOp _defaultLoadOp;
    std::function<Document<T>()> _factory;
    Document<T> _cachedValue{};
    std::optional<PersistentLoadOp> _loadedAs;
    Core::WeakEvent<> _onCacheInvalidated;
};

} // namespace Qz::DeferredSim
