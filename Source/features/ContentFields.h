#pragma once
// Copies named fields from the content, such as the texts, images and colours of a live event or an offer, to models
// with the same names:
//
//     ShowFields(content.StringFields, *StringFields);      // "EventHUDData._roundelItems[0].StringFields.title"
//     ShowFields(content.ImageFields, *ImageFields);
//     ShowFields(content.ColorFields, *ColorFields);
#include "core/localization/LocalizedString.h"
#include "runtime/collections/Dictionary.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Updates existing models instead of replacing them, so that the UI elements bound to them are updated, too. `valueOf`
// returns the current value of the field with the given name.
template<class TField, class TModel, class ValueOf>
void ShowFields(const Dictionary<std::string, TField>& fields, DictionaryModel<TModel>& models,
                const ValueOf& valueOf) {
    for (const std::string& name : models.Keys())
        if (!fields.Contains(name)) models.Remove(name);
    for (const auto& [name, field] : fields) {
        const std::string value = valueOf(name);
        if (const auto model = models.TryGetValue(name))
            model->Set(value);
        else
            models.Add(name, New<TModel>(value));
    }
}

template<class TField, class TModel>
void ShowFields(const Dictionary<std::string, TField>& fields, DictionaryModel<TModel>& models) {
    ShowFields(fields, models, [&](const std::string& name) -> std::string {
        if constexpr (std::same_as<TField, Ref<LocalizedString>>)
            return TextOf(fields.At(name));
        else
            return fields.At(name);
    });
}

} // namespace Brackwen::Client
