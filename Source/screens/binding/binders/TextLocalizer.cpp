#include "screens/binding/binders/TextLocalizer.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/Label.h"
#include "game/player/DefaultNames.h"

namespace Brackwen::Client {

void TextLocalizer::Describe(DescriptionOf<TextLocalizer>& type) {
    type.Base<SmartBinderBase>();
    type.Constructor<>();
    type.Field("_generatedLocId", &TextLocalizer::_generatedLocId);
    type.Field("_formattingRoots", &TextLocalizer::_formattingRoots);
    type.InjectsIfThere(&TextLocalizer::_content);
}

void TextLocalizer::Created() {
    const auto* label = Owner().Get<Label>();
    _formattingString = _generatedLocId || !label
                            ? LocalizedString::CreateFromId(_generatedLocId)
                            : LocalizedString::CreateFromRaw(LocalizedString::CleanupForProcessing(label->_text));
}

std::vector<DataKeyRoot*> TextLocalizer::Keys() {
    std::vector<DataKeyRoot*> keys;
    for (DataKeyRoot& key : _formattingRoots) keys.push_back(&key);
    return keys;
}

void TextLocalizer::Bind() {
    if (!DataProviderService) return;
    Unbind();
    for (const DataKeyRoot& key : _formattingRoots) {
        const auto model = key.Empty() ? nullptr : FindModel(key, TypeOf<PrimitiveModel>()).Cast<PrimitiveModel>();
        if (model)
            model->PropertyChanged.Add(WeakDelegate(this, &TextLocalizer::OnValueChanged));
        else if (!key.Empty())
            QzLogger::LogError("TextLocalizer", "Unable to bind to: {0} {1}", key.GetFullKey().ToString(),
                               Owner().Name);
        _resolvedModels.push_back(model);
    }
    _isBound = true;
    // A text without values is only written once, so that later changes to the label aren't overwritten.
    if (!_formattingRoots.empty()) _isDirty = true;
}

void TextLocalizer::Unbind() {
    for (const auto& model : std::exchange(_resolvedModels, {}))
        if (model) model->PropertyChanged.Remove(WeakDelegate(this, &TextLocalizer::OnValueChanged));
    _isBound = false;
}

void TextLocalizer::LateUpdate() {
    auto* label = Owner().Get<Label>();
    const bool isReady = _formattingRoots.empty() || _isBound;
    if (!label || !isReady || !std::exchange(_isDirty, false)) return;
    std::vector<Value> values;
    for (const auto& model : _resolvedModels) values.push_back(model ? model->AsObject() : Value());
    const std::vector<TextArgument> arguments(values.begin(), values.end());
    const std::string text = TextOf(values.empty() ? _formattingString : _formattingString->FormatWith(arguments));
    label->_text = TranslateDefaultNames(text, _content);
}

} // namespace Brackwen::Client
