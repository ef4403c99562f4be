#pragma once
// Loads pictures, templates and other assets by path.
//
//     Ref<Sprite> icon = loader->Load<Sprite>("UI/Icons/Chips");            // loads synchronously; null on failure
//     loader->Load(TypeOf<Sprite>(), "UI/Icons/Chips", RefTo(this), [](const Ref<Object>& icon) { … });
//     loader->CancelCallbacks(RefTo(this));                                 // drops all callbacks for this listener
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <functional>

namespace Brackwen::Client {

class IAssetLoader {
public:
    using Callback = std::function<void(const Ref<Object>& asset)>;

    virtual ~IAssetLoader() = default;

    template<class T> Ref<T> Load(const std::string& path) { return Load(TypeOf<T>(), path).template As<T>(); }
    virtual Ref<Object> Load(const Type& type, const std::string& path) = 0;
    // Loads asynchronously. Calls `callback` on the main thread, maybe before returning. Doesn't keep `listener` alive.
    virtual void Load(const Type& type, const std::string& path, const Ref<Object>& listener, Callback callback) = 0;
    virtual void CancelCallbacks(const Ref<Object>& listener) = 0;
    virtual void UnloadUnusedResources() {} // unloads assets that are no longer referenced
};

} // namespace Brackwen::Client
