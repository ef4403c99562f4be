#pragma once
// Loads assets for those who want more than what lies at a path: from a folder of their own, with something in place of
// what is missing, in good time, or right into the object that shows it.
//
//     const auto assets = New<AssetCacheManager>(loader, clock);
//     assets->CreateCache(AssetCacheKey::UISprite, "UI", "Icons/none");
//     assets->Load<Picture>("Icons/star", listener, show, AssetCacheKey::UISprite);            // "UI/Icons/star"
//     assets->Load<Picture>("/rooms/harbour", listener, show, AssetCacheKey::UISprite);        // from the top
//
//     assets->CreateMissingHandler<Picture>([star](auto use) { use(star); });
//     const Ref<Picture> icon = co_await assets->LoadAsync<Picture>("Icons/star");             // may be empty
//
//     assets->CreateAssetHandler<Picture, Image>([](const Ref<Picture>& icon, Image& image) { image._sprite = icon; });
//     assets->LoadInto<Picture>("Icons/star", image);
//
// Loaded assets are kept by the loader, so that each is loaded once. A component comes from the template that has it.
// The game's screens do with the loader alone: no program has one of these.
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"

namespace Brackwen::Client {

enum class AssetCacheKey : int32_t { None, UISprite }; // none: paths count from the top

class AssetCacheManager final : public Object {
public:
    using Use = IAssetLoader::Callback;

    AssetCacheManager(Ref<IAssetLoader> loader, Ref<IClock> clock)
        : _loader(std::move(loader)), _clock(std::move(clock)) {}

    std::optional<TimeSpan> DefaultAsyncTimeout;

    // The default stands for an empty path, and is one below the top.
    void CreateCache(AssetCacheKey key, std::string_view root, std::string_view defaultPath = {});
    template<class T> void CreateMissingHandler(std::function<void(Use use)> find) {
        _missing[&TypeOf<T>()] = std::move(find);
    }
    // Of several that fit an object, the one of its own class counts, or of the nearest base.
    template<class T, class Target>
    void CreateAssetHandler(std::function<void(const Ref<T>& asset, Target& object)> show) {
        _handlers[{&TypeOf<T>(), &TypeOf<Target>()}] = [show = std::move(show)](const Ref<Object>& asset,
                                                                                Object& object) {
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
    // What takes longer than the time-out is still loaded, for the next who asks.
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

    std::string PathIn(AssetCacheKey key, const std::string& path) const; // empty for one that leads nowhere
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
