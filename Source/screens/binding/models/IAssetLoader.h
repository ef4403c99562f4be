#pragma once
// Loads pictures, templates and whatever else the screen shows, by path.
//
//     Ref<Sprite> icon = loader->Load<Sprite>("UI/Icons/Chips");            // loads it now; null if that fails
//     loader->Load(TypeOf<Sprite>(), "UI/Icons/Chips", RefTo(this), [](const Ref<Object>& icon) { … });
//     loader->CancelCallbacks(RefTo(this));                                 // for all that this listener waits for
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
    // Calls back on the main thread, maybe before it returns. The listener isn't kept alive.
    virtual void Load(const Type& type, const std::string& path, const Ref<Object>& listener, Callback callback) = 0;
    virtual void CancelCallbacks(const Ref<Object>& listener) = 0;
    virtual void UnloadUnusedResources() {} // assets that nothing holds any more
};

} // namespace Brackwen::Client
