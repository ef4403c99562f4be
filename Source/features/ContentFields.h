#pragma once
// Shows the named fields of content, such as the texts, pictures and colours of a live event or an offer, as models
// with the same names:
//
//     ShowFields(content.StringFields, *StringFields);      // "EventHUDData._roundelItems[0].StringFields.title"
//     ShowFields(content.ImageFields, *ImageFields);
//     ShowFields(content.ColorFields, *ColorFields);
#include "core/localization/LocalizedString.h"
#include "runtime/collections/Dictionary.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Replaces the models that were there.
template<class TField, class TModel>
void ShowFields(const Dictionary<std::string, TField>& fields, DictionaryModel<TModel>& models) {
    models.Clear();
    for (const auto& [name, field] : fields) {
        if constexpr (std::same_as<TField, Ref<LocalizedString>>)
            models.Add(name, New<TModel>(TextOf(field)));
        else
            models.Add(name, New<TModel>(field));
    }
}

} // namespace Brackwen::Client
