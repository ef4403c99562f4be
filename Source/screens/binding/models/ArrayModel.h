#pragma once
// A list of models. Binders access the elements by index, and the number of elements as "countModel".
//
//     Own<ArrayModel> Rows;                                    // in a provider; the keys are "Rows[0].Title", …
//     Rows->Add(New<RowModel>("Chips"));
//     Rows->At<RowModel>(0)->Title->Set("Diamonds");
//     Own<ArrayModel> Spaces = ArrayModel::Filled<SpaceModel>(25);
//
// The list owns its elements. They belong to the same service as the list, and are disposed when they are removed.
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// An object that shows one element of a list. It is notified when the element's index changes.
class IArrayElementContainer {
public:
    virtual ~IArrayElementContainer() = default;
    virtual void UpdateIndex(int32_t newIndex) = 0;
};

class ArrayModel final : public ModelBase {
public:
    using Elements = std::vector<Ref<ModelBase>>;
    struct IndexRange {
        int32_t IndexLow = 0, IndexHigh = 0;
    };

    static void Describe(DescriptionOf<ArrayModel>& type);
    template<class T> static Ref<ArrayModel> Filled(int32_t count) {
        Elements elements;
        while (count-- > 0) elements.push_back(New<T>());
        auto filled = New<ArrayModel>();
        filled->AddRange(elements);
        return filled;
    }

    int32_t Count() const noexcept { return static_cast<int32_t>(_elements.size()); }
    const Elements& Items() const noexcept { return _elements; }
    auto begin() const noexcept { return _elements.begin(); }
    auto end() const noexcept { return _elements.end(); }
    template<class T = ModelBase> Ref<T> At(int32_t index) const {
        if (!Has(index)) throw ArgumentOutOfRangeException("index");
        return _elements[static_cast<size_t>(index)].template Cast<T>();
    }

    void Add(const Ref<ModelBase>& model) { AddRange({model}); }
    void AddRange(const Elements& models);
    // Replaces all elements without disposing the old ones. Notifies listeners only if the number of elements changes.
    void SetRange(const Elements& models);
    void Insert(int32_t index, const Ref<ModelBase>& model); // appends if past the end; does nothing if negative
    void InsertAtBeginning(const Ref<ModelBase>& model) { Insert(0, model); }
    void Set(int32_t index, const Ref<ModelBase>& model); // doesn't dispose the old element
    void RemoveAt(int32_t index);
    void RemoveFromBeginning() { RemoveAt(0); }
    bool Remove(const Ref<ModelBase>& model);
    void Clear() { Clear(true); }
    void ClearWithoutDisposing() { Clear(false); }

    void RegisterArrayDataKeyBinder(int32_t requestedIndex, const Ref<IArrayElementContainer>& binderContainer);
    void UnregisterArrayDataKeyBinder(int32_t requestedIndex, const Ref<IArrayElementContainer>& binderContainer);

    // The index ranges that are currently visible, one for each view of the list. Views report their range with the
    // actions "SetRange" and "ClearRange".
    bool HasActivelyViewedRanges() const noexcept { return _activelyViewedRanges.has_value(); }
    std::vector<IndexRange> GetActivelyViewedRanges() const;
    EventList<ArrayModel&, const std::vector<IndexRange>&> ActivelyViewedRangesUpdated;

    Ref<ModelBase> FindModel(DataKeyPath key, const Type& wanted) override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    void OnRemove() override;
    void Dispose() override;

protected:
    void OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                const Ref<IDataProvidingService>& newService) override;

private:
    bool Has(int32_t index) const noexcept { return index >= 0 && index < Count(); }
    void Clear(bool dispose);
    void Attach(const Elements& models);
    static void Detach(const Ref<ModelBase>& model);
    void OnSizeChanged();

    Own<IntModel> countModel;
    Elements _elements;
    Dictionary<int32_t, WeakRef<IArrayElementContainer>> _containers; // keyed by element index
    std::optional<Dictionary<int32_t, IndexRange>> _activelyViewedRanges;
};

} // namespace Brackwen::Client
