#include "screens/binding/models/DictionaryModel.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(AnyDictionaryModel, ModelBase, countModel)

std::vector<std::string> AnyDictionaryModel::Keys() {
    std::vector<std::string> keys;
    for (const auto& [key, model] : Models())
        if (key != cCountKey) keys.push_back(key);
    return keys;
}

void AnyDictionaryModel::Attach(const Ref<ModelBase>& model) {
    model->SetOwningService(OwningService());
    model->OnAdd();
}

void AnyDictionaryModel::DetachAndDispose(const Ref<ModelBase>& model) {
    model->OnRemove();
    model->SetOwningService(nullptr);
    model->Dispose();
}

void AnyDictionaryModel::OnSizeChanged() {
    countModel->Set(Count());
    OnPropertyChanged();
}

void AnyDictionaryModel::AddEntry(const std::string& key, const Ref<ModelBase>& model) {
    if (!model) throw ArgumentNullException("model");
    Models().Add(key, model);
    OnSizeChanged();
    Attach(model);
}

void AnyDictionaryModel::SetEntry(const std::string& key, const Ref<ModelBase>& model) {
    if (!model) throw ArgumentNullException("model");
    if (key == cCountKey) throw ArgumentException("The key 'countModel' leads to the number of models.", "key");
    if (!ContainsKey(key)) return AddEntry(key, model);
    const Ref<ModelBase> old = std::exchange(Models().At(key), model);
    if (old == model) return;
    DetachAndDispose(old);
    Attach(model);
}

bool AnyDictionaryModel::Remove(const std::string& key) {
    if (!ContainsKey(key)) return false;
    const Ref<ModelBase> removed = Models().At(key);
    Models().Remove(key);
    OnSizeChanged();
    DetachAndDispose(removed);
    return true;
}

void AnyDictionaryModel::Clear() {
    const std::vector<std::string> keys = Keys();
    if (keys.empty()) return;
    std::vector<Ref<ModelBase>> removed;
    for (const std::string& key : keys) {
        removed.push_back(Models().At(key));
        Models().Remove(key);
    }
    for (const Ref<ModelBase>& model : removed) DetachAndDispose(model);
    OnSizeChanged();
}

} // namespace Brackwen::Client
