#include "screens/binding/models/ArrayModel.h"

#include "core/logging/QzLogger.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ArrayModel, ModelBase, countModel)

void ArrayModel::Attach(const Elements& models) {
    for (const Ref<ModelBase>& model : models) {
        if (!model) continue;
        model->SetOwningService(OwningService());
        model->OnAdd();
    }
}

void ArrayModel::Detach(const Ref<ModelBase>& model) {
    if (!model) return;
    model->OnRemove();
    model->SetOwningService(nullptr);
}

void ArrayModel::OnSizeChanged() {
    countModel->Set(Count());
    OnPropertyChanged();
}

void ArrayModel::AddRange(const Elements& models) {
    const Elements added = models; // a copy, because `models` may refer to `_elements`
    _elements.insert(_elements.end(), added.begin(), added.end());
    OnSizeChanged();
    Attach(added);
}

void ArrayModel::SetRange(const Elements& models) {
    const size_t oldCount = _elements.size();
    const Elements newElements = models;
    _elements = newElements;
    if (newElements.size() != oldCount) OnSizeChanged();
    Attach(newElements);
}

void ArrayModel::Insert(int32_t index, const Ref<ModelBase>& model) {
    if (index < 0) return;
    const Elements inserted{model};
    _elements.insert(_elements.begin() + std::min(index, Count()), model);
    OnSizeChanged();
    Attach(inserted);
}

void ArrayModel::Set(int32_t index, const Ref<ModelBase>& model) {
    if (!Has(index)) return;
    const Elements added{model};
    Detach(std::exchange(_elements[static_cast<size_t>(index)], model));
    Attach(added);
    OnPropertyChanged();
}

void ArrayModel::RemoveAt(int32_t index) {
    if (!Has(index)) return OnSizeChanged();
    const int32_t last = Count() - 1;
    const Ref<ModelBase> removed = _elements[static_cast<size_t>(index)];
    _elements.erase(_elements.begin() + index);
    if (last == 0) {
        _containers.Clear();
    } else {
        for (int32_t moved = index + 1; moved <= last; ++moved)
            if (const auto* registered = _containers.Find(moved))
                if (const Ref<IArrayElementContainer> container = registered->Lock()) container->UpdateIndex(moved - 1);
        _containers.Remove(last);
    }
    OnSizeChanged();
    Detach(removed);
    if (removed) removed->Dispose();
}

bool ArrayModel::Remove(const Ref<ModelBase>& model) {
    const auto found = std::find(_elements.begin(), _elements.end(), model);
    if (found == _elements.end()) return false;
    RemoveAt(static_cast<int32_t>(found - _elements.begin()));
    return true;
}

void ArrayModel::Clear(bool dispose) {
    if (_elements.empty()) return;
    const Elements removed = std::exchange(_elements, {});
    for (const Ref<ModelBase>& model : removed) Detach(model);
    if (dispose)
        for (const Ref<ModelBase>& model : removed)
            if (model) model->Dispose();
    OnSizeChanged();
}

void ArrayModel::RegisterArrayDataKeyBinder(int32_t requestedIndex,
                                            const Ref<IArrayElementContainer>& binderContainer) {
    _containers[requestedIndex] = binderContainer;
}

void ArrayModel::UnregisterArrayDataKeyBinder(int32_t requestedIndex,
                                              const Ref<IArrayElementContainer>& binderContainer) {
    const auto* registered = _containers.Find(requestedIndex);
    if (registered && *registered == binderContainer) _containers.Remove(requestedIndex);
}

std::vector<ArrayModel::IndexRange> ArrayModel::GetActivelyViewedRanges() const {
    std::vector<IndexRange> ranges;
    if (_activelyViewedRanges)
        for (const auto& [key, range] : *_activelyViewedRanges) ranges.push_back(range);
    return ranges;
}

Ref<ModelBase> ArrayModel::FindModel(DataKeyPath key, const Type& wanted) {
    if (key.empty()) return nullptr;
    if (!key.front().Index) {
        if (key.front().Name != "countModel" || !IsOfType(*countModel, wanted)) return nullptr;
        return countModel;
    }
    const int32_t index = *key.front().Index;
    if (!Has(index)) {
        QzLogger::LogError("ArrayModel",
                           _elements.empty()
                               ? "Attempted to access ArrayModel with no elements at DataKey address: {0}"
                               : "Attempted to access ArrayModel element that is out of range: DataKey address: {0}",
                           TextOfPath(key));
        return nullptr;
    }
    const Ref<ModelBase> element = _elements[static_cast<size_t>(index)];
    if (!element) return nullptr;
    if (key.size() > 1) return element->FindModel(key.subspan(1), wanted);
    if (IsOfType(*element, wanted)) return element;
    QzLogger::LogWarning("ArrayModel", "{0} - Could not cast object type ({1}) to exected type ({2})", TextOfPath(key),
                         element->GetType().Name(), wanted.Name());
    return nullptr;
}

bool ArrayModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "SetRange") {
        const auto* range = FirstParam<IntParams>(params);
        if (!range || range->Values.size() != 3) return true;
        if (!_activelyViewedRanges) _activelyViewedRanges.emplace();
        (*_activelyViewedRanges)[range->Values[2]] = {range->Values[0], range->Values[1]};
        ActivelyViewedRangesUpdated.Raise(*this, GetActivelyViewedRanges());
        return true;
    }
    if (actionName == "ClearRange") {
        const auto* key = FirstParam<IntParam>(params);
        if (key && _activelyViewedRanges) _activelyViewedRanges->Remove(key->Value);
        return true;
    }
    return ModelBase::TryDefaultActionHandling(actionName, params);
}

void ArrayModel::OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                        const Ref<IDataProvidingService>& newService) {
    ModelBase::OnOwningServiceChanged(oldService, newService);
    const Elements elements = _elements;
    for (const Ref<ModelBase>& model : elements)
        if (model) model->SetOwningService(newService);
}

void ArrayModel::OnRemove() {
    ModelBase::OnRemove();
    const Elements elements = _elements;
    for (const Ref<ModelBase>& model : elements) Detach(model);
}

void ArrayModel::Dispose() {
    ModelBase::Dispose();
    const Elements elements = _elements;
    for (const Ref<ModelBase>& model : elements)
        if (model) model->Dispose();
}

} // namespace Brackwen::Client
