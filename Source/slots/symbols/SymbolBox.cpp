#include "slots/symbols/SymbolBox.h"

#include "slots/reels/SlotReelStrategy.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SymbolBox, ASlotSymbolSubStrategy, (BoxName, Offset, PaylineBoxBundle, PaylineBoxAsset), (),
            "PaylineBoxColor", "Layer")
QZ_STRATEGY(MultiReelSetSymbolBox, SymbolBox, (PlayFieldPaylineBoxAssets, MultiSlotsReelSetUtilityStrategy), (),
            "InitializeOnGameStart")

void SymbolBox::Init(SlotSymbolStrategy&) {
    if (!std::exchange(_isLoading, true)) StartRoutine(Load());
}

Routine SymbolBox::Load() {
    for (const std::string& path : TemplatePaths()) {
        Ref<SceneObject> box;
        co_await Game().GetAsset(PaylineBoxBundle, path, box);
        if (box) _templates.TryAdd(path, box);
    }
}

SceneObject* SymbolBox::MakeBox(const SlotSymbolStrategy& symbol) {
    const auto* boxTemplate = _templates.Find(TemplatePathFor(symbol));
    if (!boxTemplate) return nullptr;
    const auto box = Build(*this, **boxTemplate, {.parent = symbol.SlotSymbolObject.Get(), .offset = Offset});
    box->Name = BoxName;
    return box.Get();
}

Routine SymbolBox::ShowHighlight(SlotSymbolStrategy& symbol) {
    if (AppliesTo(symbol)) {
        SceneObject* box = symbol.SlotSymbolObject->Find(BoxName);
        if (!box) box = MakeBox(symbol);
        if (box) box->SetActive(true);
    }
    co_await NextFrame();
}

Routine SymbolBox::HideHighlight(SlotSymbolStrategy& symbol) {
    if (SceneObject* box = symbol.SlotSymbolObject->Find(BoxName)) box->SetActive(false);
    co_await NextFrame();
}

Words MultiReelSetSymbolBox::TemplatePaths() const {
    return PlayFieldPaylineBoxAssets.empty() ? SymbolBox::TemplatePaths() : PlayFieldPaylineBoxAssets;
}

std::string MultiReelSetSymbolBox::TemplatePathFor(const SlotSymbolStrategy& symbol) const {
    const auto* reel = dynamic_cast<const SlotReelStrategy*>(symbol.GetParentStrategy());
    const int32_t reelIndex = reel ? reel->ReelIndex : std::max(symbol.ReelIndex, 0); // overlay symbols have no parent
    const auto& utility = MultiSlotsReelSetUtilityStrategy;
    const auto playfield = static_cast<size_t>(utility ? utility->GetPlayfieldIndexFromReelIndex(reelIndex) : 0);
    const Words all = TemplatePaths();
    return all[std::min(playfield, all.size() - 1)];
}

} // namespace ZodaDerira2::Strategies
