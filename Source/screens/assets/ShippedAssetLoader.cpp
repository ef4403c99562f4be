#include "screens/assets/ShippedAssetLoader.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/Clip.h"
#include "screens/assets/AssetManager.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

static std::string RemoveLeadingSlash(const std::string& path) { return path.substr(path.starts_with('/') ? 1 : 0); }

// In bundles, the names of sounds and animations start with a folder.
static std::string GetNameInBundles(const Type& type, const std::string& path) {
    const std::string_view folder = &type == &TypeOf<Sound>()  ? AssetManager::cSounds
                                    : &type == &TypeOf<Clip>() ? AssetManager::cAnimations
                                                               : "";
    return std::string(folder) + RemoveLeadingSlash(path);
}

// Logs unreadable assets, and treats them as missing.
Ref<Object> ShippedAssetLoader::Load(const Type& type, const std::string& path) {
    try {
        return Read(type, RemoveLeadingSlash(path));
    } catch (const std::exception& failure) {
        QzLogger::LogError("ShippedAssetLoader", "{0}", failure.what());
        return nullptr;
    }
}

Ref<Object> ShippedAssetLoader::Read(const Type& type, const std::string& name) {
    if (&type == &TypeOf<Picture>()) return _files.TryPicture(name);
    if (&type == &TypeOf<DataAsset>()) {
        if (!_files.HasText(name)) return nullptr;
        const std::string text = _files.GetText(name);
        return New<DataAsset>(std::vector<uint8_t>(text.begin(), text.end()));
    }
    if (&type == &TypeOf<Sound>()) return _files.TrySound(name);
    if (&type == &TypeOf<Clip>()) return _templates.Fields.Load(type, name);
    // The const_cast is needed because a Ref<Object> can't be const. It is safe because callers only copy templates.
    return _templates.Has(name) ? RefTo<Object>(const_cast<SceneObject*>(&_templates.Get(name))) : nullptr;
}

void ShippedAssetLoader::Load(const Type& type, const std::string& path, const Ref<Object>& listener,
                              Callback callback) {
    const uint64_t number = ++_lastNumber;
    _pendingLoads.push_back({number, listener, std::move(callback)});
    _mainThread.Post([weak = WeakTo(this), number, &type, path] {
        const Ref<ShippedAssetLoader> self = weak.Lock();
        if (!self) return;
        const Task<> downloaded =
            self->DownloadIfMissing ? self->DownloadIfMissing(GetNameInBundles(type, path)) : CompletedTask();
        DeferredClient::ForgetTask(ContinueWith(downloaded, [weak, number, &type, path](const Task<>& download) {
            const Ref<ShippedAssetLoader> loader = weak.Lock();
            if (loader && !download.WasCancelled()) loader->FinishLoad(number, type, path);
        }));
    });
}

void ShippedAssetLoader::FinishLoad(uint64_t number, const Type& type, const std::string& path) {
    const auto found = std::ranges::find(_pendingLoads, number, &PendingLoad::number);
    if (found == _pendingLoads.end()) return;
    const PendingLoad load = std::move(*found);
    _pendingLoads.erase(found);
    if (load.listener.IsAlive()) load.callback(Load(type, path));
}

void ShippedAssetLoader::CancelCallbacks(const Ref<Object>& listener) {
    std::erase_if(_pendingLoads, [&](const PendingLoad& load) { return load.listener == listener; });
}

} // namespace Brackwen::Client
