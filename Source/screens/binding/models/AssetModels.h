#pragma once
// Models of pictures, templates and 3D objects, identified by path. AssetModel.h describes how they are loaded.
//
//     Own<SpriteModel> Icon{"UI/Icons/Chips"};              // for an ImageBinder
//     Own<TemplateModel> Banner{"UI/Banners/Summer"};       // for a TemplateLoaderBinder, or an element of a list
#include "engine/assets/Picture.h"
#include "engine/scene/SceneObject.h"
#include "screens/binding/models/AssetModel.h"
#include "screens/binding/models/UIObject3DModel.h"

namespace Brackwen::Client {

using SpriteModel = AssetModel<Engine::Picture>;
using TemplateModel = AssetModel<Engine::SceneObject>;
using MeshModel = AssetModel<Engine::SceneObject>;

// A 3D object in the user interface, created from a template.
class UIObject3DTemplateModel final : public UIObject3DModel {
public:
    explicit UIObject3DTemplateModel(std::string resourceID = {}) : Mesh(std::move(resourceID)) {}
    explicit UIObject3DTemplateModel(const Ref<Engine::SceneObject>& object) : Mesh(object) {}
    static void Describe(DescriptionOf<UIObject3DTemplateModel>& type);

    void SetModel(const Ref<Engine::SceneObject>& object);
    void SetModel(const std::string& resourceID);

    Own<MeshModel> Mesh;
};

} // namespace Brackwen::Client
