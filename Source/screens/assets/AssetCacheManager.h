#pragma once
// Adds options to an IAssetLoader: a folder for each kind of asset, substitutes for missing assets, time-outs, and
// handlers that apply a loaded asset to the object that shows it.
//
//     const auto assets = New<AssetCacheManager>(loader, clock);
//     assets->CreateCache(AssetCacheKey::UISprite, "UI", "Icons/none");
//     assets->Load<Picture>("Icons/star", listener, show, AssetCacheKey::UISprite);            // "UI/Icons/star"
//     assets->Load<Picture>("/rooms/harbour", listener, show, AssetCacheKey::UISprite);        // path from the root
//
//     assets->CreateMissingHandler<Picture>([star](auto callback) { callback(star); });
//     const Ref<Picture> icon = co_await assets->LoadAsync<Picture>("Icons/star");             // may be null
//
//     assets->CreateAssetHandler<Picture, Image>([](const auto& icon, Image& image) { image.SetPicture(icon); });
//     assets->LoadInto<Picture>("Icons/star", image);
//
// The loader caches assets, so each one is loaded only once. If T is a component class, the component is taken from the
// template at the path. No program uses this header yet.
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"

namespace Brackwen::Client {

enum class AssetCacheKey : int32_t { None, UISprite }; // None: paths start at the root

class AssetCacheManager final : public Object {
public:
    using Callback = IAssetLoader::Callback;

    AssetCacheManager(Ref<IAssetLoader> loader, Ref<IClock> clock)
        : _loader(std::move(loader)), _clock(std::move(clock)) {}

    std::optional<TimeSpan> DefaultAsyncTimeout;

    // `defaultPath` is used instead of an empty path. It is relative to the root, not to the cache's folder.
    void CreateCache(AssetCacheKey key, std::string_view root, std::string_view defaultPath = {});
    // Replaces any earlier handler for the same classes. Null removes the handler.
    template<class T> void CreateMissingHandler(std::function<void(Callback callback)> find) {
        _missingHandlers[&TypeOf<T>()] = std::move(find);
    }
    // If several handlers match an object, the one for its most derived class is used.
    template<class T, class Target>
    void CreateAssetHandler(std::function<void(const Ref<T>& asset, Target& object)> show) {
        const HandlerKey classes{&TypeOf<T>(), &TypeOf<Target>()};
        if (!show) return (void)_handlers.Remove(classes);
        _handlers[classes] = [show = std::move(show)](const Ref<Object>& asset, Object& object) {
            show(asset.As<T>(), dynamic_cast<Target&>(object));
        };
    }

    template<class T> Ref<T> LoadImmediate(const std::string& path, AssetCacheKey key = AssetCacheKey::None) {
        return LoadImmediate(TypeOf<T>(), path, key).template As<T>();
    }
    template<class T>
    void Load(const std::string& path, const Ref<Object>& listener, std::function<void(const Ref<T>&)> callback,
              AssetCacheKey key = AssetCacheKey::None) {
        Load(TypeOf<T>(), path, key, listener,
             [callback = std::move(callback)](const Ref<Object>& asset) { callback(asset.As<T>()); });
    }
    template<class T>
    void LoadInto(const std::string& path, const Ref<Object>& object, AssetCacheKey key = AssetCacheKey::None) {
        Load(TypeOf<T>(), path, key, object, [this, object = WeakRef<Object>(object)](const Ref<Object>& asset) {
            if (const Ref<Object> shown = object.Lock()) ApplyHandler(TypeOf<T>(), asset, *shown);
        });
    }
    // Returns null if the asset is missing, even if there is a substitute, or if loading takes longer than the
    // time-out. After a time-out, loading continues in the background for the next caller.
    template<class T>
    Task<Ref<T>> LoadAsync(std::string path, AssetCacheKey key = AssetCacheKey::None,
                           std::optional<TimeSpan> timeout = {}) {
        const Ref<Object> asset = co_await LoadAsync(TypeOf<T>(), std::move(path), key, timeout);
        co_return asset.As<T>();
    }
    void CancelLoad(const Ref<Object>& listener) { _loader->CancelCallbacks(listener); }

private:
    struct Cache {
        std::string root, defaultPath; // without leading or trailing slashes
    };
    struct HandlerKey { // the classes that a handler supports
        const Type *asset, *object;
        bool operator==(const HandlerKey&) const = default;
        int32_t GetHashCode() const { return HashOf(asset) * 31 + HashOf(object); }
    };

    std::string GetFullPath(AssetCacheKey key, const std::string& path) const; // empty if there is nothing to load
    Ref<Object> LoadImmediate(const Type& type, const std::string& path, AssetCacheKey key);
    void Load(const Type& type, const std::string& path, AssetCacheKey key, const Ref<Object>& listener,
              Callback callback);
    Task<Ref<Object>> LoadAsync(const Type& type, std::string path, AssetCacheKey key, std::optional<TimeSpan> timeout);
    void ApplyHandler(const Type& type, const Ref<Object>& asset, Object& object) const;

    const Ref<IAssetLoader> _loader;
    const Ref<IClock> _clock;
    Dictionary<AssetCacheKey, Cache> _caches;
    Dictionary<const Type*, std::function<void(Callback callback)>> _missingHandlers;
    Dictionary<HandlerKey, std::function<void(const Ref<Object>& asset, Object& object)>> _handlers;
};

} // namespace Brackwen::Client
