#include "client/shell/boot/ShippedAssetLoader.h"

namespace Brackwen::Client {

Ref<Object> ShippedAssetLoader::Load(const Type& type, const std::string& path) {
    const std::string name = path.substr(path.starts_with('/') ? 1 : 0);
    if (&type == &TypeOf<Picture>()) return _files.TryPicture(name);
    // Templates are only copied, but whoever holds one may hold any object.
    return _templates.Has(name) ? RefTo<Object>(const_cast<SceneObject*>(&_templates.Get(name))) : nullptr;
}

void ShippedAssetLoader::Load(const Type& type, const std::string& path, const Ref<Object>& listener,
                              Callback callback) {
    const uint64_t number = ++_lastNumber;
    _waiting.push_back({number, listener, std::move(callback)});
    _mainThread.Post([self = WeakTo(this), number, &type, path] {
        const Ref<ShippedAssetLoader> loader = self.Lock();
        if (!loader) return;
        const auto found = std::ranges::find(loader->_waiting, number, &Waiting::number);
        if (found == loader->_waiting.end()) return;
        const Waiting waiting = std::move(*found);
        loader->_waiting.erase(found);
        if (waiting.listener.IsAlive()) waiting.callback(loader->Load(type, path));
    });
}

void ShippedAssetLoader::CancelCallbacks(const Ref<Object>& listener) {
    std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.listener == listener; });
}

} // namespace Brackwen::Client
