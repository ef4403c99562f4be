#pragma once
// Shows the picture of a SpriteModel in the image on the same object. While the picture loads, shows LoadingImage
// instead.
//
//     {"type": "ImageBinder", "DataKey": ".Icon", "LoadingImage": "Spinner"}
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

class ImageBinder final : public SmartBinder<SpriteModel> {
public:
    static void Describe(DescriptionOf<ImageBinder>& type);

    Handle<SceneObject> LoadingImage;
    bool _keepLoadingEnabled = false; // keeps the image visible while the picture loads
    bool _loadImmediate = false;      // blocks until the picture has loaded
    // These options change the image when the picture has loaded.
    bool _updateAspectFitter = false;
    bool _centerToSpritePivot = false;
    bool _setNativeSize = false;

    void Created() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& oldModel) override;

private:
    void SetLoadState(bool isLoading);
    void OnAssetUpdated(AnyAssetModel&) { Apply(); }

    Ref<IAssetLoader> _assetLoader;
    Ref<Picture> _loadedSprite;
};

} // namespace Brackwen::Client
