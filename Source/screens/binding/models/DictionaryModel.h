#pragma once
// A dictionary of models of one class. The screen finds them by name, and their number as "countModel".
//
//     Own<DictionaryModel<StringModel>> Texts;                  // in a provider; the keys are "Texts.title", …
//     Texts->Add("title", New<StringModel>("Chips"));
//     if (const auto title = Texts->TryGetValue("title")) title->Set("Diamonds");
//
// The dictionary owns its models, as a list does (ArrayModel.h).
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

// The part that doesn't depend on the class of the models.
class AnyDictionaryModel : public ModelBase {
public:
    static void Describe(DescriptionOf<AnyDictionaryModel>& type);

    int32_t Count() { return static_cast<int32_t>(Keys().size()); }
    std::vector<std::string> Keys(); // in the order in which they were added
    bool ContainsKey(const std::string& key) { return key != cCountKey && Models().Contains(key); }
    bool Remove(const std::string& key);
    void Clear();

protected:
    static constexpr std::string_view cCountKey = "countModel"; // no entry can have it

    void AddEntry(const std::string& key, const Ref<ModelBase>& model);
    void SetEntry(const std::string& key, const Ref<ModelBase>& model);

private:
    void Attach(const Ref<ModelBase>& model);
    static void Drop(const Ref<ModelBase>& model);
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

    void Add(const std::string& key, const Ref<TModel>& model) {
        AddEntry(key, model);
    } // throws ArgumentException if the key exists
    // Disposes the model that the key had before. The screen is only told of new keys.
    void Set(const std::string& key, const Ref<TModel>& model) { SetEntry(key, model); }
};

} // namespace Brackwen::Client
