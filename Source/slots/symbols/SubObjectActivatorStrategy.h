#pragma once
// Highlights symbols by switching between two children of their looks: "highlight" is shown while the symbol is
// highlighted, and "idle" otherwise.
//
//     "Lit": {"Type": "SubObjectActivatorStrategy", "MetaData": {"SymbolNames": "All", "HighlightSoundName": "Shine"}}
//     "call Lit SetIgnoreHideHighlight true"             keeps the symbols highlighted
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SubObjectActivatorStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SubObjectActivatorStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override { ShowCamera(false); }
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;

private:
    // Returns the symbol's current look, or null if the look is hidden or the strategy doesn't apply to the symbol.
    SceneObject* FindVisibleLook(const SlotSymbolStrategy& symbol) const;
    void ShowCamera(bool isShown) {
        if (CameraObject) CameraObject->SetActive(isShown);
    }
    void SetIgnoreHideHighlight(const Words& words) {
        if (!words.empty()) IgnoreHideHighlight = words[0] == "true";
    }

    std::string IdleObjectName = "idle", HighlightObjectName = "highlight";
    float HighlightDuration = 1;
    Handle<SceneObject> CameraObject; // active while a symbol is highlighted
    std::string SymbolName;           // another symbol to highlight, besides SymbolNames
    std::string HighlightSoundName;
    bool IgnoreHideHighlight = false;
    bool _isSoundPlaying = false; // all symbols share one sound
};

} // namespace ZodaDerira2::Strategies
