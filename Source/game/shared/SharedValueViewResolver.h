#pragma once
// Provides typed views of shared documents (SharedKey.h) to commands, and saves modified views.
//
//     views->RegisterView<GuildSharedView>(MetaSharedKeys::Guild);
//     const Ref<GuildSharedView> guild = views->ResolveView<GuildSharedView>(MetaSharedKeys::Guild);
//     views->SaveView(MetaSharedKeys::ClubZidor, club, PersistenceFlags::SessionData);
//
// A view is created from the document's JSON, or by its default constructor if there is no document. Views with a
// ToJson() method can be saved. Views aren't cached: each call creates a new one.
#include "game/shared/SharedKey.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim {

// Functions that create views of one type and convert them to JSON.
template<class T> struct ViewTransforms {
    std::function<Ref<T>()> CreateDefault = [] { return New<T>(); };
    std::function<Ref<T>(const JsonValue&)> CreateFromJson = [](const JsonValue& json) { return New<T>(json); };
    std::function<JsonValue(const T&)> ToJson = DefaultToJson(); // if empty, the view is read-only

private:
    static std::function<JsonValue(const T&)> DefaultToJson() {
        if constexpr (requires(const T& view) { JsonValue(view.ToJson()); })
            return [](const T& view) { return JsonValue(view.ToJson()); };
        else
            return {};
    }
};

class SharedValueViewResolver : public Object {
public:
    explicit SharedValueViewResolver(Ref<IPersistencyStore> persistencyStore)
        : _persistencyStore(std::move(persistencyStore)) {}

    // Throws if the key already has a view.
    template<class T> void RegisterView(const ISharedKey& key, ViewTransforms<T> transforms = {}) {
        Transforms erased{&TypeOf<T>(), transforms.CreateDefault, transforms.CreateFromJson, {}};
        if (transforms.ToJson)
            erased.toJson = [toJson = std::move(transforms.ToJson)](const Ref<Object>& view) {
                return toJson(*view.Cast<T>());
            };
        _registeredViewTransforms.Add(&key, std::move(erased));
    }

    // Return a view of the stored document or of the given JSON. Throw KeyNotFoundException if the key has no view.
    Ref<Object> ResolveView(const ISharedKey& key) const;
    Ref<Object> ResolveView(const ISharedKey& key, const JsonValue& json) const;
    template<class T, class... Json> Ref<T> ResolveView(const ISharedKey& key, const Json&... json) const {
        RequireView(key, TypeOf<T>());
        return ResolveView(key, json...).template Cast<T>();
    }

    // These methods throw if the key has no view, if the view is read-only, or if `view` has a different type.
    // TrySaveView() returns false instead.
    JsonValue ToJson(const ISharedKey& key, const Ref<Object>& view) const;
    void SaveView(const ISharedKey& key, const Ref<Object>& view, PersistenceFlags flags);
    bool TrySaveView(const ISharedKey& key, const Ref<Object>& view, PersistenceFlags flags);

private:
    struct Transforms {
        const Type* viewType;
        std::function<Ref<Object>()> createDefault;
        std::function<Ref<Object>(const JsonValue&)> createFromJson;
        std::function<JsonValue(const Ref<Object>&)> toJson;
    };

    const Transforms& GetTransforms(const ISharedKey& key) const;
    void RequireView(const ISharedKey& key, const Type& viewType) const;

    Ref<IPersistencyStore> _persistencyStore;
    Dictionary<const ISharedKey*, Transforms> _registeredViewTransforms;
};

} // namespace Brackwen::Sim
