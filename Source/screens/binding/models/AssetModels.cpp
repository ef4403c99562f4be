#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(UIObject3DTemplateModel, UIObject3DModel, Mesh)

void UIObject3DTemplateModel::SetModel(const Ref<Engine::SceneObject>& object) {
    Mesh->Set(object);
    OnPropertyChanged("Mesh");
}
void UIObject3DTemplateModel::SetModel(const std::string& resourceID) {
    Mesh->Set(resourceID);
    OnPropertyChanged("Mesh");
}

} // namespace Brackwen::Client
