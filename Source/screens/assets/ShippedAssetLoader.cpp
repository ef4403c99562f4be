#include "screens/assets/ShippedAssetLoader.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/Clip.h"
#include "screens/assets/AssetManager.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

static std::string NameOf(const std::string& path) { return path.substr(path.starts_with('/') ? 1 : 0); }

// The name that the asset has in bundles.
static std::string FullNameOf(const Type& type, const std::string& path) {
    const std::string_view folder = &type == &TypeOf<Sound>()  ? AssetManager::cSounds
                                    : &type == &TypeOf<Clip>() ? AssetManager::cAnimations
                                                               : "";
    return std::string(folder) + NameOf(path);
}

// An asset that can't be read counts as missing.
Ref<Object> ShippedAssetLoader::Load(const Type& type, const std::string& path) {
    try {
        return Read(type, NameOf(path));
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
    // Callers only copy templates, but a Ref<Object> can't be const.
    return _templates.Has(name) ? RefTo<Object>(const_cast<SceneObject*>(&_templates.Get(name))) : nullptr;
}

void ShippedAssetLoader::Load(const Type& type, const std::string& path, const Ref<Object>& listener,
                              Callback callback) {
    const uint64_t number = ++_lastNumber;
    _waiting.push_back({number, listener, std::move(callback)});
    _mainThread.Post([weak = WeakTo(this), number, &type, path] {
        const Ref<ShippedAssetLoader> self = weak.Lock();
        if (!self) return;
        const Task<> brought = self->Bring ? self->Bring(FullNameOf(type, path)) : CompletedTask();
        DeferredClient::ForgetTask(ContinueWith(brought, [weak, number, &type, path](const Task<>&) {
            if (const Ref<ShippedAssetLoader> loader = weak.Lock()) loader->Answer(number, type, path);
        }));
    });
}

void ShippedAssetLoader::Answer(uint64_t number, const Type& type, const std::string& path) {
    const auto found = std::ranges::find(_waiting, number, &Waiting::number);
    if (found == _waiting.end()) return;
    const Waiting waiting = std::move(*found);
    _waiting.erase(found);
    if (waiting.listener.IsAlive()) waiting.callback(Load(type, path));
}

void ShippedAssetLoader::CancelCallbacks(const Ref<Object>& listener) {
    std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.listener == listener; });
}

} // namespace Brackwen::Client
