#pragma once
// Shows the picture of a SpriteModel in the image on the same object, and another object while it loads.
//
//     {"type": "ImageBinder", "DataKey": ".Icon", "LoadingImage": "Spinner"}
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

class ImageBinder final : public SmartBinder<SpriteModel> {
public:
    static void Describe(DescriptionOf<ImageBinder>& type);

    Handle<SceneObject> LoadingImage;
    bool _keepLoadingEnabled = false; // the image stays visible while it loads
    bool _loadImmediate = false;      // blocks until the picture has loaded
    // Changes to the image once the picture has loaded.
    bool _updateAspectFitter = false;
    bool _centerToSpritePivot = false;
    bool _setNativeSize = false;

    void Created() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& left) override;

private:
    void SetLoadState(bool isLoading);
    void OnAssetUpdated(AnyAssetModel&) { Apply(); }

    Ref<IAssetLoader> _assetLoader;
    Ref<Picture> _loadedSprite;
};

} // namespace Brackwen::Client
