#pragma once
// Translates the label on the same object, and fills in values that are kept up to date.
//
//     {"type": "Label", "_text": "Level {0} of {1}"},
//     {"type": "TextLocalizer", "_formattingRoots": [".Level", "Rooms.Count"]}
//
// The label's text is translated, unless `_generatedLocId` refers to another text.
#include "content/IProtoResolver.h"
#include "core/localization/LocalizedString.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class TextLocalizer final : public SmartBinderBase {
public:
    static void Describe(DescriptionOf<TextLocalizer>& type);

    int32_t _generatedLocId = 0; // id of the text; 0: the label's own text
    std::vector<DataKeyRoot> _formattingRoots;

    const Ref<LocalizedString>& FormattingString() const noexcept { return _formattingString; }

    void Created() override;
    void Enabled() override { Rebind(); } // its models may have been replaced in the meantime
    void LateUpdate() override;           // once a frame, however many values change
    bool IsBound() const override { return _isBound; }

protected:
    const Type& WantedModel() const override { return TypeOf<PrimitiveModel>(); }
    std::vector<DataKeyRoot*> Keys() override;
    void Bind() override;
    void Unbind() override;

private:
    void OnValueChanged(ModelBase&, const std::string&) { _isDirty = true; }

    Ref<IProtoResolver> _content; // may be null
    Ref<LocalizedString> _formattingString;
    std::vector<Ref<PrimitiveModel>> _resolvedModels; // one for each key; null if it led nowhere
    bool _isBound = false, _isDirty = true;
};

} // namespace Brackwen::Client
