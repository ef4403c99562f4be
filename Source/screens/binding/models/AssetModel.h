#pragma once
// A picture, template or other asset, identified by its path and loaded on demand.
//
//     Own<AssetModel<Sprite>> Icon{"UI/Icons/Chips"};
//     Icon->SetAssetLoader(loader, false);              // called by the element that shows the icon; starts loading
//     Icon->AssetUpdated.Add(WeakDelegate(this, &ImageBinder::OnAssetUpdated));
//     Icon->Set("UI/Icons/Diamonds");                   // loads in the service's next Update()
//
// If the path changes while an asset is loading, the outdated asset is discarded.
#include "screens/binding/models/IAssetLoader.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// Base class of all AssetModels, independent of the type of asset.
class AnyAssetModel : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<AnyAssetModel>& type);

    void SetAssetLoader(const Ref<IAssetLoader>& assetLoader, bool loadImmediate);
    void Set(const std::string& newResourceID) { ResourceIDModel->Set(newResourceID); }

    Own<StringModel> ResourceIDModel;
    Own<BoolModel> IsLoadingModel;
    // Raised when an asset starts loading and when it has finished loading.
    EventList<AnyAssetModel&> AssetUpdated;

protected:
    AnyAssetModel(const Type& assetType, std::string resourceID);
    void SetAsset(const Ref<Object>& asset, const std::string& name);

    Ref<Object> _asset;

private:
    void OnResourceIDChanged(ModelBase&, const std::string&);
    void Load();
    void OnLoaded(uint32_t request, const std::string& resourceID, const Ref<Object>& asset);
    void SetAssetLoaded(const Ref<Object>& asset);

    const Type& _assetType;
    Ref<IAssetLoader> _assetLoader;
    bool _loadImmediate = false;
    uint32_t _request = 0;                // number of the latest request; results of older ones are ignored
    std::optional<std::string> _loadedID; // path of the asset that is loaded or loading
};

template<class T> class AssetModel : public AnyAssetModel {
public:
    explicit AssetModel(std::string resourceID = {}) : AnyAssetModel(TypeOf<T>(), std::move(resourceID)) {}
    explicit AssetModel(const Ref<T>& asset) : AssetModel() { Set(asset); }
    static void Describe(DescriptionOf<AssetModel>& type) { type.template Base<AnyAssetModel>(); }

    Ref<T> Asset() const { return _asset.template As<T>(); } // null until the asset has loaded
    using AnyAssetModel::Set;
    void Set(const Ref<T>& asset) { SetAsset(asset, asset ? NameOf(*asset) : std::string()); }

private:
    static std::string NameOf(const T& asset) {
        if constexpr (requires { asset.Name(); })
            return asset.Name();
        else
            return asset.Name;
    }
};

// Interface for list elements that specify the template with which they are shown.
class ICellViewTemplateNameProvider {
public:
    virtual ~ICellViewTemplateNameProvider() = default;
    virtual std::string GetTemplateName() const = 0;
};

class CellViewTemplateNameModel : public NamedModelCollection, public ICellViewTemplateNameProvider {
public:
    explicit CellViewTemplateNameModel(std::string templateName) : TemplateName(std::move(templateName)) {}
    static void Describe(DescriptionOf<CellViewTemplateNameModel>& type);
    std::string GetTemplateName() const override { return TemplateName->Value(); }

    Own<StringModel> TemplateName; // not accessible through data keys
};

} // namespace Brackwen::Client
