#pragma once
// Loads the templates, pictures, sounds, animations and text files that are installed with the game.
//
//     services.AddInstance<IAssetLoader>(New<ShippedAssetLoader>(templates, files, world.MainThread));
//     loader->Load<SceneObject>("/UI/Lobby");            // Data/screens/UI/Lobby.json
//     loader->Load<Picture>("rooms/harbour");            // Data/pictures/rooms/harbour.svg
//     loader->Load<Sound>("common/Play_ui_card");        // Data/sounds/common/Play_ui_card.ogg
//     loader->Load<Clip>("City/Wave");                   // Data/animations/City/Wave.json
//     loader->Load<DataAsset>("texts/rules.txt");        // Data/texts/rules.txt
//
// Returns null for missing and damaged assets. Asynchronous loads call back in a later frame, after DownloadIfMissing
// has fetched the asset if necessary. If the download is cancelled, they never call back.
#include "engine/assets/Assets.h"
#include "engine/templates/Templates.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"

namespace Brackwen::Client {

class ShippedAssetLoader final : public Object, public IAssetLoader {
public:
    ShippedAssetLoader(Templates& templates, Assets& files, SynchronizationContext& mainThread)
        : _templates(templates), _files(files), _mainThread(mainThread) {}

    using IAssetLoader::Load;
    Ref<Object> Load(const Type& type, const std::string& path) override;
    void Load(const Type& type, const std::string& path, const Ref<Object>& listener, Callback callback) override;
    void CancelCallbacks(const Ref<Object>& listener) override;
    void UnloadUnusedResources() override { _files.ReleaseUnused(200); }

    std::function<Task<>(std::string name)>
        DownloadIfMissing; // downloads the asset if it isn't on the device; may be null, but must not fail

private:
    struct PendingLoad {
        uint64_t number;
        WeakRef<Object> listener;
        Callback callback;
    };
    Ref<Object> Read(const Type& type, const std::string& name); // throws if the asset is damaged
    void FinishLoad(uint64_t number, const Type& type, const std::string& path);

    Templates& _templates;
    Assets& _files;
    SynchronizationContext& _mainThread;
    std::vector<PendingLoad> _pendingLoads;
    uint64_t _lastNumber = 0;
};

} // namespace Brackwen::Client
