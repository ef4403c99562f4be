#pragma once
// Translates the text of the label on the same object. Inserts the values of models, and updates them when they change.
//
//     {"type": "Label", "_text": "Level {0} of {1}"},
//     {"type": "TextLocalizer", "_formattingRoots": [".Level", "Rooms.Count"]}
//
// Translates the label's own text, unless `_generatedLocId` refers to another one.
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
    void Enabled() override { Rebind(); } // models may have been replaced while it was disabled
    void LateUpdate() override;           // writes the text at most once a frame
    bool IsBound() const override { return _isBound; }

protected:
    const Type& WantedModelType() const override { return TypeOf<PrimitiveModel>(); }
    std::vector<DataKeyRoot*> Keys() override;
    void Bind() override;
    void Unbind() override;

private:
    void OnValueChanged(ModelBase&, const std::string&) { _isDirty = true; }

    Ref<IProtoResolver> _content; // may be null
    Ref<LocalizedString> _formattingString;
    std::vector<Ref<PrimitiveModel>> _resolvedModels; // one model for each key; null if there is no such model
    bool _isBound = false, _isDirty = true;
};

} // namespace Brackwen::Client
