#pragma once
// Highlights symbols whose look has the children "idle" and "highlight": shows "highlight" while the symbol is lit, and
// otherwise "idle".
//
//     "Lit": {"Type": "SubObjectActivatorStrategy", "MetaData": {"SymbolNames": "All", "HighlightSoundName": "Shine"}}
//     "call Lit SetIgnoreHideHighlight true"             they stay lit
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SubObjectActivatorStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SubObjectActivatorStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override { ShowCamera(false); }
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;

private:
    SceneObject* FindVisibleLook(const SlotSymbolStrategy& symbol) const; // null for symbols that aren't in SymbolNames
    void ShowCamera(bool isShown) {
        if (CameraObject) CameraObject->SetActive(isShown);
    }
    void SetIgnoreHideHighlight(const Words& words) {
        if (!words.empty()) IgnoreHideHighlight = words[0] == "true";
    }

    std::string IdleObjectName = "idle", HighlightObjectName = "highlight";
    float HighlightDuration = 1;
    Handle<SceneObject> CameraObject; // shows while a symbol is lit
    std::string SymbolName;           // one more, besides SymbolNames
    std::string HighlightSoundName;
    bool IgnoreHideHighlight = false;
    bool _isSounding = false; // the sound plays once for all symbols
};

} // namespace ZodaDerira2::Strategies
