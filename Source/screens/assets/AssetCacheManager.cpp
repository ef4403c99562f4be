#include "screens/assets/AssetCacheManager.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/Strings.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using Core::QzLogger;

static constexpr const char* cLogChannel = "AssetManager";

static std::string WithoutSlashes(std::string_view path) {
    std::string clean = Replace(std::string(path), "\\", "/");
    clean.erase(0, std::min(clean.find_first_not_of('/'), clean.size()));
    clean.erase(clean.find_last_not_of('/') + 1);
    return clean;
}

void AssetCacheManager::CreateCache(AssetCacheKey key, std::string_view root, std::string_view defaultPath) {
    _caches[key] = {WithoutSlashes(root), WithoutSlashes(defaultPath)};
}

std::string AssetCacheManager::GetFullPath(AssetCacheKey key, const std::string& path) const {
    const std::string clean = WithoutSlashes(path);
    const Cache* cache = _caches.Find(key);
    if (!cache) return clean;
    if (clean.empty()) return cache->defaultPath;
    const bool isFromTop = path.starts_with('/') || path.starts_with('\\');
    return isFromTop || cache->root.empty() ? clean : cache->root + "/" + clean;
}

// The loader can't load components on their own. It loads the template, and ExtractAsset() finds the component in it.
static bool IsComponent(const Type& type) { return type.IsA(TypeOf<Component>()); }
static const Type& LoadedType(const Type& type) { return IsComponent(type) ? TypeOf<SceneObject>() : type; }
static Ref<Object> ExtractAsset(const Ref<Object>& asset, const Type& type) {
    if (!asset || !IsComponent(type)) return asset;
    for (const Ref<Component>& component : asset.Cast<SceneObject>()->Components())
        if (component->GetType().IsA(type)) return component;
    return nullptr;
}

Ref<Object> AssetCacheManager::LoadImmediate(const Type& type, const std::string& path, AssetCacheKey key) {
    const std::string full = GetFullPath(key, path);
    if (!full.empty()) return ExtractAsset(_loader->Load(LoadedType(type), full), type);
    QzLogger::LogWarning(cLogChannel, "LoadImmediate<{0}>() called with a null or empty asset path", type.Name());
    return nullptr;
}

void AssetCacheManager::Load(const Type& type, const std::string& path, AssetCacheKey key, const Ref<Object>& listener,
                             Callback callback) {
    const std::string full = GetFullPath(key, path);
    const auto finish = [self = RefTo(this), &type, full, callback = std::move(callback)](const Ref<Object>& loaded) {
        const Ref<Object> asset = ExtractAsset(loaded, type);
        const auto* missingHandler = self->_missingHandlers.Find(&type);
        if (asset || !missingHandler || !*missingHandler) return callback(asset);
        QzLogger::LogWarning(cLogChannel,
                             "no asset of type {0} found at path '{1}' - loading default for missing asset",
                             type.Name(), full);
        (*missingHandler)(callback);
    };
    if (!full.empty()) return _loader->Load(LoadedType(type), full, listener, finish);
    QzLogger::LogWarning(cLogChannel, "Load<{0}>() called with an invalid asset path", type.Name());
    finish(nullptr);
}

Task<Ref<Object>> AssetCacheManager::LoadAsync(const Type& type, std::string path, AssetCacheKey key,
                                               std::optional<TimeSpan> timeout) {
    const std::string full = GetFullPath(key, path);
    if (full.empty()) {
        QzLogger::LogWarning(cLogChannel, "LoadAsync<{0}>() called with an invalid asset path", type.Name());
        co_return nullptr;
    }
    const TaskCompletionSource<Ref<Object>> loaded;
    _loader->Load(LoadedType(type), full, RefTo(this),
                  [loaded, &type](const Ref<Object>& asset) { loaded.TrySetResult(ExtractAsset(asset, type)); });
    const Task<Ref<Object>> asset = loaded.GetTask();
    if (!timeout) timeout = DefaultAsyncTimeout;
    if (!timeout) co_return co_await asset;
    co_await DeferredClient::WithTimeout(*_clock, asset, *timeout, [&full] {
        QzLogger::LogError(cLogChannel, "Timeout attempting to load asset: {0}", full);
    });
    co_return asset.HasEnded() ? asset.Result() : nullptr;
}

void AssetCacheManager::ApplyHandler(const Type& type, const Ref<Object>& asset, Object& object) const {
    for (const Type* each = &object.GetType(); each; each = each->Base())
        if (const auto* show = _handlers.Find({&type, each})) return (*show)(asset, object);
}

} // namespace Brackwen::Client
