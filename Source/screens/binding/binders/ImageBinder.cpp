#include "screens/binding/binders/ImageBinder.h"

#include "core/injection/Container.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

void ImageBinder::Describe(DescriptionOf<ImageBinder>& type) {
    type.Base<SmartBinder<SpriteModel>>();
    type.Constructor<>();
    type.Field("LoadingImage", &ImageBinder::LoadingImage);
    type.Field("_keepLoadingEnabled", &ImageBinder::_keepLoadingEnabled);
    type.Field("_loadImmediate", &ImageBinder::_loadImmediate);
    type.Field("_updateAspectFitter", &ImageBinder::_updateAspectFitter);
    type.Field("_centerToSpritePivot", &ImageBinder::_centerToSpritePivot);
    type.Field("_setNativeSize", &ImageBinder::_setNativeSize);
    type.InjectsIfThere(&ImageBinder::_assetLoader);
}

void ImageBinder::Created() {
    if (LoadingImage.Get() == &Owner()) LoadingImage = {};
    if (!_loadedSprite) SetLoadState(true);
}

void ImageBinder::SetLoadState(bool isLoading) {
    if (LoadingImage) LoadingImage->SetActive(isLoading);
    auto* image = Owner().Get<Image>();
    if (image && IsBindingEnabled() && !_keepLoadingEnabled) image->SetEnabled(!isLoading);
}

void ImageBinder::OnDataContextSet() {
    const Ref<SpriteModel> model = DataContext();
    model->SetAssetLoader(_assetLoader, _loadImmediate);
    Apply();
    model->AssetUpdated.Add(WeakDelegate(this, &ImageBinder::OnAssetUpdated));
}

void ImageBinder::RemoveEventFromDataContext(ModelBase& oldModel) {
    SmartBinder::RemoveEventFromDataContext(oldModel);
    static_cast<SpriteModel&>(oldModel).AssetUpdated.Remove(WeakDelegate(this, &ImageBinder::OnAssetUpdated));
}

void ImageBinder::Apply() {
    auto* image = Owner().Get<Image>();
    const Ref<Picture> sprite = DataContext()->Asset();
    if (!image || sprite == _loadedSprite) return;
    _loadedSprite = sprite;
    image->SetPicture(sprite);
    SetLoadState(!sprite);
    if (!sprite) return;
    const Vec2 size = sprite->Size();
    if (auto* fitter = _updateAspectFitter ? Owner().Get<AspectFitter>() : nullptr) fitter->_ratio = size.x / size.y;
    if (_centerToSpritePivot) Owner().Place.pivot = {0.5f, 0.5f};
    if (auto* transitions = Owner().Get<TransitionManager>(); transitions && transitions->HasTransitions()) {
        transitions->HideImmediate();
        transitions->Reveal({});
    }
    if (_setNativeSize) image->SetNativeSize();
}

} // namespace Brackwen::Client
