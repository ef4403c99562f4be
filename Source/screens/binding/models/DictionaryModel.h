#pragma once
// A dictionary of models of the same class. Binders access the models by name, and their number as "countModel".
//
//     Own<DictionaryModel<StringModel>> Texts;                  // in a provider; the keys are "Texts.title", …
//     Texts->Add("title", New<StringModel>("Chips"));
//     if (const auto title = Texts->TryGetValue("title")) title->Set("Diamonds");
//
// Like an ArrayModel, the dictionary owns its models.
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// Base class of all DictionaryModels, independent of the models' class.
class AnyDictionaryModel : public ModelBase {
public:
    static void Describe(DescriptionOf<AnyDictionaryModel>& type);

    int32_t Count() { return static_cast<int32_t>(Keys().size()); }
    std::vector<std::string> Keys(); // in insertion order
    bool ContainsKey(const std::string& key) { return key != cCountKey && Models().Contains(key); }
    bool Remove(const std::string& key);
    void Clear();

protected:
    static constexpr std::string_view cCountKey = "countModel"; // reserved; no entry can use this key

    void AddEntry(const std::string& key, const Ref<ModelBase>& model);
    void SetEntry(const std::string& key, const Ref<ModelBase>& model);

private:
    void Attach(const Ref<ModelBase>& model);
    static void DetachAndDispose(const Ref<ModelBase>& model);
    void OnSizeChanged();

    Own<IntModel> countModel;
};

template<class TModel> class DictionaryModel final : public AnyDictionaryModel {
public:
    static void Describe(DescriptionOf<DictionaryModel>& type) { type.template Base<AnyDictionaryModel>(); }

    Ref<TModel> TryGetValue(const std::string& key) { // null if there is none
        return ContainsKey(key) ? Models().At(key).template Cast<TModel>() : nullptr;
    }
    Ref<TModel> At(const std::string& key) {
        if (!ContainsKey(key)) throw KeyNotFoundException();
        return TryGetValue(key);
    }
    std::vector<Ref<TModel>> Values() {
        std::vector<Ref<TModel>> values;
        for (const std::string& key : Keys()) values.push_back(TryGetValue(key));
        return values;
    }

    // Throws ArgumentException if the key already exists.
    void Add(const std::string& key, const Ref<TModel>& model) { AddEntry(key, model); }
    // Adds or replaces a model. The replaced model is disposed. Listeners are notified only if the key is new.
    void Set(const std::string& key, const Ref<TModel>& model) { SetEntry(key, model); }
};

} // namespace Brackwen::Client
