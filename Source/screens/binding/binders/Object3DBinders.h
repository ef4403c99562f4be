#pragma once
// Binders that show 3D objects and characters in the user interface, using the renderer on the same object.
//
//     {"type": "UIObject3DBinder", "DataKey": "Shop.Trophy"}                // a UIObject3DTemplateModel
//     {"type": "UIObject3DCharacterUXBinder", "DataKey": "Player.Hero"}     // a UIObject3DCharacterUXModel
//
// The object fades in when it has loaded.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

class UIObject3DBinder final : public SmartBinder<UIObject3DTemplateModel> {
public:
    static void Describe(DescriptionOf<UIObject3DBinder>& type);
    bool FadeToWhiteOnLoad = true; // if false, the object appears immediately

    void Enabled() override;
    void Disabled() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& oldModel) override;

private:
    void OnMeshUpdated(AnyAssetModel&) { ShowMesh(); }
    void OnSettingChanged(ModelBase&, const std::string&) { Apply(); }
    void ShowMesh();

    Ref<IAssetLoader> _assetLoader;
};

class UIObject3DCharacterUXBinder final : public SmartBinder<UIObject3DCharacterUXModel> {
public:
    static void Describe(DescriptionOf<UIObject3DCharacterUXBinder>& type);
    bool FadeToWhiteOnLoad = true; // if false, the object appears immediately

    void Created() override;
    void Enabled() override { FadeObjectIn(); }
    void Disabled() override;

protected:
    void Apply() override;

private:
    void FadeObjectIn();
};

} // namespace Brackwen::Client
