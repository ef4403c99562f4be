#pragma once
// Gives commands the documents of SharedKey.h as what they are, and stores what they changed.
//
//     views->RegisterView<GuildSharedView>(MetaSharedKeys::Guild);
//     const Ref<GuildSharedView> guild = views->ResolveView<GuildSharedView>(MetaSharedKeys::Guild);
//     views->SaveView(MetaSharedKeys::ClubZidor, club, PersistenceFlags::SessionData);
//
// A view is made of nothing, or of its JSON. One with a ToJson() can be stored. Views aren't kept: each call makes one.
#include "game/shared/SharedKey.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim {

// How one kind of view is made and written.
template<class T> struct ViewTransforms {
    std::function<Ref<T>()> CreateDefault = [] { return New<T>(); };
    std::function<Ref<T>(const JsonValue&)> CreateFromJson = [](const JsonValue& json) { return New<T>(json); };
    std::function<JsonValue(const T&)> ToJson = OwnToJson(); // none: the view is read-only

private:
    static std::function<JsonValue(const T&)> OwnToJson() {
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

    // Raises for a key that has one.
    template<class T> void RegisterView(const ISharedKey& key, ViewTransforms<T> transforms = {}) {
        Transforms erased{&TypeOf<T>(), transforms.CreateDefault, transforms.CreateFromJson, {}};
        if (transforms.ToJson)
            erased.toJson = [toJson = std::move(transforms.ToJson)](const Ref<Object>& view) {
                return toJson(*view.Cast<T>());
            };
        _registeredViewTransforms.Add(&key, std::move(erased));
    }

    // Of the stored document, or of the given one. KeyNotFoundException for a key without a view.
    Ref<Object> ResolveView(const ISharedKey& key) const;
    Ref<Object> ResolveView(const ISharedKey& key, const JsonValue& json) const;
    template<class T, class... Json> Ref<T> ResolveView(const ISharedKey& key, const Json&... json) const {
        RequireView(key, TypeOf<T>());
        return ResolveView(key, json...).template Cast<T>();
    }

    // These raise what is in the way: no view, a read-only one, or one of another class.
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

    const Transforms& Find(const ISharedKey& key) const;
    void RequireView(const ISharedKey& key, const Type& wanted) const;

    Ref<IPersistencyStore> _persistencyStore;
    Dictionary<const ISharedKey*, Transforms> _registeredViewTransforms;
};

} // namespace Brackwen::Sim
