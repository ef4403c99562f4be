#include "slots/symbols/SymbolRemaps.h"

#include "slots/model/SymbolModels.h"
#include "slots/reels/SlotReelStrategy.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SymbolRemaps, ASlotSymbolSubStrategy, (TransformSymbolModelName, DefaultSymbolName), (UseDefaultSymbol),
            "TransformSymbolComponentName")
QZ_STRATEGY(SymbolRemapsPerReel, SymbolRemaps, (SymbolsToRemap), ())
QZ_STRATEGY(GenericSymbolRemaps, ASlotSymbolSubStrategy, (), ())

// Returns null if no symbol has this index.
static const std::string* NameAt(const SlotSymbolStrategy& symbol, int32_t index) {
    return index >= 0 && index < std::ssize(symbol.SymbolNames) ? &symbol.SymbolNames[static_cast<size_t>(index)]
                                                                : nullptr;
}

void SymbolRemaps::UseDefaultSymbol(const Words& words) {
    if (const auto flag = TryParse<bool>(Word(words, 0))) _usesDefault = *flag;
}

void SymbolRemaps::Init(SlotSymbolStrategy&) {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    _transformed = metaData ? metaData->TransformSymbolName : std::nullopt;
}

bool SymbolRemaps::IsTransformed(const std::string& symbolName, bool byDefault) const {
    return _transformed ? std::ranges::find(*_transformed, symbolName) != _transformed->end() : byDefault;
}

std::string SymbolRemaps::RemapTransformSymbolName(const SlotSymbolStrategy& symbol,
                                                   const std::string& symbolName) const {
    if (!IsTransformed(symbolName, false)) return symbolName;
    if (_usesDefault && !DefaultSymbolName.empty()) return DefaultSymbolName;
    const auto singleModel = Game().Models.Get<TransformSymbolModelStrategy>(TransformSymbolModelName);
    if (const auto* name =
            singleModel ? NameAt(symbol, singleModel->processedTransformTargetSymoblIndex.value_or(-1)) : nullptr)
        return *name;
    const auto arrayModel = Game().Models.Get<TransformSymbolArrayModelStrategy>();
    const Numbers targets =
        arrayModel ? arrayModel->processedTransformTargetSymoblIndex.value_or(Numbers()) : Numbers();
    const auto* name = targets.empty() ? nullptr : NameAt(symbol, targets[0]);
    return name ? *name : symbolName;
}

std::string SymbolRemaps::RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) {
    const std::string name = RemapTransformSymbolName(symbol, symbolName);
    const Value* remaps = Values().Find("SymbolRemaps");
    if (!remaps || !remaps->Is<Dictionary<int32_t, int32_t>>()) return name;
    for (const auto& [from, to] : remaps->As<Dictionary<int32_t, int32_t>>()) {
        const auto *changed = NameAt(symbol, from), *shown = NameAt(symbol, to);
        if (changed && shown && *changed == name) return *changed + *shown;
    }
    return name;
}

void SymbolRemapsPerReel::Init(SlotSymbolStrategy& symbol) {
    if (SymbolsToRemap.size() % 2 != 0) QzLogger::LogError("Slots", "Missing symbol remap for SymbolsToChange");
    SymbolRemaps::Init(symbol);
}

std::string SymbolRemapsPerReel::RemapTransformSymbolName(const SlotSymbolStrategy& symbol,
                                                          const std::string& symbolName) const {
    const size_t paired = SymbolsToRemap.size() % 2 == 0 ? SymbolsToRemap.size() : 0; // lists of odd length are ignored
    for (size_t i = 0; i < paired; i += 2)
        if (SymbolsToRemap[i] == symbolName) return SymbolsToRemap[i + 1];
    const auto parts = Split(symbolName, '_');
    const auto number = parts.size() > 1 ? TryParse<int32_t>(parts[1]) : std::nullopt;
    const auto* reel = dynamic_cast<const SlotReelStrategy*>(symbol.GetParentStrategy());
    const auto model = Game().Models.Get<TransformSymbolPerReelModelStrategy>();
    if (!IsTransformed(symbolName, true) || !reel || !model || !number || *number < 0 || reel->ReelIndex < 0 ||
        reel->ReelIndex >= std::ssize(model->PerColumnTransform))
        return symbolName;
    const Numbers& targets = model->PerColumnTransform[static_cast<size_t>(reel->ReelIndex)];
    const auto* name =
        targets.empty() ? nullptr : NameAt(symbol, targets[static_cast<size_t>(*number) % targets.size()]);
    return name ? *name : symbolName;
}

// If several pairs match, the last one is used.
std::string GenericSymbolRemaps::RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) {
    std::string result = symbolName;
    const Value* pairs = Values().Find("SymbolTransformations");
    if (!pairs || !pairs->Is<std::vector<Vec2>>()) return result;
    for (const Vec2 pair : pairs->As<std::vector<Vec2>>()) {
        const auto* from = NameAt(symbol, static_cast<int32_t>(pair.x));
        const auto* to = NameAt(symbol, static_cast<int32_t>(pair.y));
        if (from && to && *from == symbolName) result = *to;
    }
    return result;
}

} // namespace ZodaDerira2::Strategies
