#include "screens/binding/models/AssetModel.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(AnyAssetModel, NamedModelCollection, ResourceIDModel, IsLoadingModel)
void CellViewTemplateNameModel::Describe(DescriptionOf<CellViewTemplateNameModel>& type) {
    type.Base<NamedModelCollection>().Implements<ICellViewTemplateNameProvider>();
}

AnyAssetModel::AnyAssetModel(const Type& assetType, std::string resourceID)
    : ResourceIDModel(std::move(resourceID)), IsLoadingModel(!ResourceIDModel->Value().empty()), _assetType(assetType) {
    ResourceIDModel->PropertyChanged.Add(WeakDelegate(this, &AnyAssetModel::OnResourceIDChanged));
}

void AnyAssetModel::SetAssetLoader(const Ref<IAssetLoader>& assetLoader, bool loadImmediate) {
    if (_assetLoader) _assetLoader->CancelCallbacks(RefTo(this));
    _assetLoader = assetLoader;
    _loadImmediate = loadImmediate;
    if (IsLoadingModel->Value()) Load();
}

void AnyAssetModel::SetAsset(const Ref<Object>& asset, const std::string& name) {
    if (asset == _asset && (asset || !IsLoadingModel->Value())) return;
    ++_request;
    _loadedID = name;
    ResourceIDModel->Set(name);
    SetAssetLoaded(asset);
}

void AnyAssetModel::OnResourceIDChanged(ModelBase&, const std::string&) {
    if (_loadedID != ResourceIDModel->Value()) Load();
}

void AnyAssetModel::Load() {
    const std::string resourceID = ResourceIDModel->Value();
    const uint32_t request = ++_request;
    _loadedID = resourceID;
    if (resourceID.empty()) return SetAssetLoaded(nullptr);
    if (_assetLoader && _loadImmediate) return SetAssetLoaded(_assetLoader->Load(_assetType, resourceID));

    _asset = nullptr;
    if (_assetLoader) {
        const auto hasArrived = std::make_shared<bool>(false);
        _assetLoader->Load(_assetType, resourceID, RefTo(this),
                           [self = WeakTo(this), request, resourceID, hasArrived](const Ref<Object>& asset) {
                               *hasArrived = true;
                               if (const Ref<AnyAssetModel> alive = self.Lock())
                                   alive->OnLoaded(request, resourceID, asset);
                           });
        if (*hasArrived) return;
    }
    IsLoadingModel->Set(true);
    AssetUpdated.Raise(*this);
}

void AnyAssetModel::OnLoaded(uint32_t request, const std::string& resourceID, const Ref<Object>& asset) {
    if (request != _request) return;
    if (resourceID == ResourceIDModel->Value())
        SetAssetLoaded(asset);
    else
        _loadedID.reset(); // forces the next Update() to load the path, even if it has changed back
}

void AnyAssetModel::SetAssetLoaded(const Ref<Object>& asset) {
    _asset = asset;
    IsLoadingModel->Set(false);
    AssetUpdated.Raise(*this);
}

} // namespace Brackwen::Client
