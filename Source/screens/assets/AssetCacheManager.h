#pragma once
// Loads assets for callers that need more than the asset at a path: a folder for each kind, a substitute for missing
// assets, a time-out, or an asset that goes right into the object that shows it.
//
//     const auto assets = New<AssetCacheManager>(loader, clock);
//     assets->CreateCache(AssetCacheKey::UISprite, "UI", "Icons/none");
//     assets->Load<Picture>("Icons/star", listener, show, AssetCacheKey::UISprite);            // "UI/Icons/star"
//     assets->Load<Picture>("/rooms/harbour", listener, show, AssetCacheKey::UISprite);        // from the root
//
//     assets->CreateMissingHandler<Picture>([star](auto use) { use(star); });
//     const Ref<Picture> icon = co_await assets->LoadAsync<Picture>("Icons/star");             // may be null
//
//     assets->CreateAssetHandler<Picture, Image>([](const auto& icon, Image& image) { image.SetPicture(icon); });
//     assets->LoadInto<Picture>("Icons/star", image);
//
// The loader keeps loaded assets, so that each is loaded once. If T is a component, it is taken from the template at
// the path. The game's screens only need the loader: no program creates an AssetCacheManager.
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"

namespace Brackwen::Client {

enum class AssetCacheKey : int32_t { None, UISprite }; // none: paths start at the root

class AssetCacheManager final : public Object {
public:
    using Use = IAssetLoader::Callback;

    AssetCacheManager(Ref<IAssetLoader> loader, Ref<IClock> clock)
        : _loader(std::move(loader)), _clock(std::move(clock)) {}

    std::optional<TimeSpan> DefaultAsyncTimeout;

    // `defaultPath` replaces an empty path. It starts at the root, not in the cache's folder.
    void CreateCache(AssetCacheKey key, std::string_view root, std::string_view defaultPath = {});
    // A new handler replaces the earlier one for the same classes. Null removes it.
    template<class T> void CreateMissingHandler(std::function<void(Use use)> find) {
        _missing[&TypeOf<T>()] = std::move(find);
    }
    // If several handlers fit an object, the one for its own class is used, or else the one for its nearest base.
    template<class T, class Target>
    void CreateAssetHandler(std::function<void(const Ref<T>& asset, Target& object)> show) {
        const Handler classes{&TypeOf<T>(), &TypeOf<Target>()};
        if (!show) return (void)_handlers.Remove(classes);
        _handlers[classes] = [show = std::move(show)](const Ref<Object>& asset, Object& object) {
            show(asset.As<T>(), dynamic_cast<Target&>(object));
        };
    }

    template<class T> Ref<T> LoadImmediate(const std::string& path, AssetCacheKey key = AssetCacheKey::None) {
        return LoadImmediate(TypeOf<T>(), path, key).template As<T>();
    }
    template<class T>
    void Load(const std::string& path, const Ref<Object>& listener, std::function<void(const Ref<T>&)> use,
              AssetCacheKey key = AssetCacheKey::None) {
        Load(TypeOf<T>(), path, key, listener,
             [use = std::move(use)](const Ref<Object>& asset) { use(asset.As<T>()); });
    }
    template<class T>
    void LoadInto(const std::string& path, const Ref<Object>& object, AssetCacheKey key = AssetCacheKey::None) {
        Load(TypeOf<T>(), path, key, object, [this, object = WeakRef<Object>(object)](const Ref<Object>& asset) {
            if (const Ref<Object> shown = object.Lock()) Handle(TypeOf<T>(), asset, *shown);
        });
    }
    // Returns null if the asset is missing (not its substitute), or if loading takes longer than the time-out. Loading
    // then continues, for the next caller.
    template<class T>
    Task<Ref<T>> LoadAsync(std::string path, AssetCacheKey key = AssetCacheKey::None,
                           std::optional<TimeSpan> timeout = {}) {
        const Ref<Object> asset = co_await LoadAsync(TypeOf<T>(), std::move(path), key, timeout);
        co_return asset.As<T>();
    }
    void CancelLoad(const Ref<Object>& listener) { _loader->CancelCallbacks(listener); }

private:
    struct Cache {
        std::string root, defaultPath; // without a slash at either end
    };
    struct Handler {
        const Type *asset, *object;
        bool operator==(const Handler&) const = default;
        int32_t GetHashCode() const { return HashOf(asset) * 31 + HashOf(object); }
    };

    std::string PathIn(AssetCacheKey key, const std::string& path) const; // empty if there is nothing to load
    Ref<Object> LoadImmediate(const Type& type, const std::string& path, AssetCacheKey key);
    void Load(const Type& type, const std::string& path, AssetCacheKey key, const Ref<Object>& listener, Use use);
    Task<Ref<Object>> LoadAsync(const Type& type, std::string path, AssetCacheKey key, std::optional<TimeSpan> timeout);
    void Handle(const Type& type, const Ref<Object>& asset, Object& object) const;

    const Ref<IAssetLoader> _loader;
    const Ref<IClock> _clock;
    Dictionary<AssetCacheKey, Cache> _caches;
    Dictionary<const Type*, std::function<void(Use use)>> _missing;
    Dictionary<Handler, std::function<void(const Ref<Object>& asset, Object& object)>> _handlers;
};

} // namespace Brackwen::Client
