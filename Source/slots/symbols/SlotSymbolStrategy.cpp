#include "slots/symbols/SlotSymbolStrategy.h"

#include "slots/model/SpinModels.h"
#include "slots/reels/SlotReelStrategy.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

void SlotSymbolStrategy::Describe(DescriptionOf<SlotSymbolStrategy>& type) {
    using Self = SlotSymbolStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ConfigurationData, SubStrategies, SlotSymbolObject, OverlayObject, SymbolNames,
            AdditionalSymbolNames, UseSymbolParentLayer, State, State2, CurrentSymbolName, ReelIndex, RowIndex,
            SymbolDictionary)
    QZ_EACH(QZ_STRATEGY_METHOD, Fade, Clear, DisplaySubSymbols, ShowHighlight, HideHighlight, CleanUp, OnSpinStart,
            OnSpinStop, GetSymbolName, SetSymbolVisibility)
    type.Property("LocalPosition", &Self::LocalPosition, &Self::SetLocalPosition);
    type.Property("WorldPosition", &Self::WorldPosition, &Self::SetWorldPosition);
    type.Property("GetParentStrategy", [](const Ref<Self>& self) { return self->_parent; });
    // Numbers can be converted to strings, so the overload that takes an index must come first.
    type.Method("DisplaySymbol", static_cast<void (Self::*)(int32_t, int32_t, int32_t, bool)>(&Self::DisplaySymbol));
    type.Method("DisplaySymbol",
                static_cast<void (Self::*)(const std::string&, int32_t, int32_t, bool)>(&Self::DisplaySymbol));
}
QZ_COMPONENT(SymbolOfArt, Component)
QZ_STRATEGY(SlotSymbolValueStrategy, ASlotSymbolSubStrategy, (SymbolValueModelStrategyName), ())

void SlotSymbolStrategy::Init(AViewStrategy* parent) {
    SetParentAndNames(parent);
    TakeOverObject();
    CopyMissingLooks();
    RegisterLooks(SymbolNames);
    RegisterLooks(AdditionalSymbolNames);
    InitSubStrategies();
}

void SlotSymbolStrategy::SetParentAndNames(AViewStrategy* parent) {
    _parent = parent;
    const std::string alias = ConfigurationData ? ConfigurationData->SpinMetaDataModelStrategyName : "";
    const auto model = Game().Models.Get<SpinMetaDataModelStrategy>(alias);
    if (model && !model->SymbolsAtIndexPosition.empty()) SymbolNames = model->SymbolsAtIndexPosition;
    if (ConfigurationData)
        std::ranges::copy(ConfigurationData->AdditionalSymbolNames, std::back_inserter(AdditionalSymbolNames));
}

void SlotSymbolStrategy::TakeOverObject() {
    auto* known = SlotSymbolObject->Get<SymbolOfArt>();
    SymbolOfArt& place = known ? *known : SlotSymbolObject->Add<SymbolOfArt>();
    if (!place.RestHeight) place.RestHeight = SlotSymbolObject->Place.position.y;
    if (!place.Symbol) {
        for (const auto& look : std::exchange(place.Looks, {}))
            if (look) GetWorld().DestroyNow(*look);
        for (const auto& look : std::exchange(place.Faded, {}))
            if (look) SetAlpha(*look, 1);
    }
    place.Symbol = this;
}

void SlotSymbolStrategy::CopyMissingLooks() {
    if (!ConfigurationData || !ConfigurationData->SlotSymbolTemplate) return;
    const auto* reel = dynamic_cast<const SlotReelStrategy*>(_parent.Get());
    const SceneObject& looks = *ConfigurationData->SlotSymbolTemplate;
    for (const auto& look : looks.Children()) {
        if (SlotSymbolObject->Find(look->Name)) continue;
        const Ref<SceneObject> copy = look->Instantiate(nullptr);
        copy->SetActive(false); // keeps the look's components from waking before the symbol is shown
        copy->Place.position = copy->Place.position * looks.Place.scale;
        copy->Place.scale = copy->Place.scale * looks.Place.scale;
        copy->Place.turn = {};
        if (reel && reel->NormalizeSymbolsInSlotReel) copy->Place.scale = {1, 1};
        if (UseSymbolParentLayer) SetLayer(*copy, SlotSymbolObject->Layer);
        copy->SetParent(SlotSymbolObject.Get());
        InitializeArt(*copy);
        SlotSymbolObject->Get<SymbolOfArt>()->Looks.emplace_back(copy.Get());
    }
}

void SlotSymbolStrategy::RegisterLooks(const Words& names) {
    for (const std::string& name : names) {
        SceneObject* look = SlotSymbolObject->Find(name);
        if (!look) continue;
        look->SetActive(false);
        SymbolDictionary.TryAdd(name, look);
    }
}

void SlotSymbolStrategy::InitSubStrategies() {
    if (ConfigurationData) std::ranges::copy(ConfigurationData->CommonSubStrategies, std::back_inserter(SubStrategies));
    Each([&](ASlotSymbolSubStrategy& other) { other.Init(*this); });
}

std::string SlotSymbolStrategy::GetSymbolName(int32_t symbolIndex) const {
    if (symbolIndex < 0 || symbolIndex >= std::ssize(SymbolNames)) return {};
    std::string name = SymbolNames[static_cast<size_t>(symbolIndex)];
    EachActive([&](ASlotSymbolSubStrategy& other) { name = other.RemapSymbolName(*this, name); });
    return name;
}

int32_t SlotSymbolStrategy::IndexOf(std::string_view symbolName) const {
    const auto found = std::ranges::find(SymbolNames, symbolName);
    return found == SymbolNames.end() ? -1 : static_cast<int32_t>(found - SymbolNames.begin());
}

void SlotSymbolStrategy::DisplaySymbol(int32_t symbolIndex, int32_t reelIndex, int32_t rowIndex, bool showOverlays) {
    SetReelAndRow(reelIndex, rowIndex);
    Show(GetSymbolName(symbolIndex), showOverlays); // after SetReelAndRow, because its event may change the name
}
void SlotSymbolStrategy::DisplaySymbol(const std::string& symbolName, int32_t reelIndex, int32_t rowIndex,
                                       bool showOverlays) {
    SetReelAndRow(reelIndex, rowIndex);
    Show(symbolName, showOverlays);
}

void SlotSymbolStrategy::SetReelAndRow(int32_t reelIndex, int32_t rowIndex) {
    ReelIndex = reelIndex;
    RowIndex = rowIndex;
    if (reelIndex != -1 && rowIndex != -1)
        DispatchEvent(ArtEvent::PRE_SYMBOL_LANDED, std::vector<int32_t>{reelIndex, rowIndex});
    if (!CurrentSymbolName.empty()) SetSymbolVisibility(CurrentSymbolName, false);
    Each([&](ASlotSymbolSubStrategy& other) { other.HideSymbolOverlay(*this); });
}

void SlotSymbolStrategy::Show(const std::string& name, bool showOverlays) {
    if (!name.empty()) {
        CurrentSymbolName = name;
        SetSymbolVisibility(name, true);
    }
    DispatchEvent(ArtEvent::SYMBOL_DISPLAYED, RefTo(this));
    if (showOverlays) DisplaySubSymbols();
}

void SlotSymbolStrategy::SetSymbolVisibility(const std::string& name, bool isVisible) {
    const auto* look = SymbolDictionary.Find(name);
    if (look && *look) (*look)->SetActive(isVisible);
}

SceneObject* SlotSymbolStrategy::ShownObject() const {
    const auto* look = SymbolDictionary.Find(CurrentSymbolName);
    return look ? look->Get() : nullptr;
}

void SlotSymbolStrategy::Clear() {
    if (!CurrentSymbolName.empty()) SetSymbolVisibility(CurrentSymbolName, false);
    Each([&](ASlotSymbolSubStrategy& other) { other.HideSymbolOverlay(*this); });
    CurrentSymbolName.clear();
}

void SlotSymbolStrategy::DisplaySubSymbols() {
    EachActive([&](ASlotSymbolSubStrategy& other) { other.ShowSymbolOverlay(*this); });
}

void SlotSymbolStrategy::ShowHighlight() {
    EachActive([&](ASlotSymbolSubStrategy& other) {
        if (State.empty()) StartRoutine(other.ShowHighlight(*this));
    });
}
void SlotSymbolStrategy::HideHighlight() {
    Each([&](ASlotSymbolSubStrategy& other) { StartRoutine(other.HideHighlight(*this)); });
}
void SlotSymbolStrategy::CleanUp() {
    Each([&](ASlotSymbolSubStrategy& other) { StartRoutine(other.CleanUp(*this)); });
}

void SlotSymbolStrategy::OnSpinStart() {
    EachActive([&](ASlotSymbolSubStrategy& other) {
        if (State.empty()) other.OnSpinStart(*this);
    });
}
void SlotSymbolStrategy::OnSpinStop() {
    EachActive([&](ASlotSymbolSubStrategy& other) {
        if (State.empty()) other.OnSpinStop(*this);
    });
}

Routine SlotSymbolStrategy::Fade(Words words) {
    SceneObject* const look = ShownObject();
    if (!look) co_return;
    const float to = Word(words, 2, 1.0f);
    const Handle<SceneObject> faded = look;
    if (auto* place = SlotSymbolObject->Get<SymbolOfArt>(); // null before Init
        place && std::ranges::find(place->Faded, faded) == place->Faded.end())
        place->Faded.push_back(faded);
    co_await ZodaDerira2::Fade(*look, Word(words, 0, 0.0f), Word(words, 1, 0.0f), to);
    if (to != 0 || !faded) co_return;
    SetAlpha(*faded, 1);
    if (ShownObject() == faded.Get()) SetSymbolVisibility(CurrentSymbolName, false);
}

float SlotSymbolStrategy::RestHeight() const { return SlotSymbolObject->Get<SymbolOfArt>()->RestHeight.value(); }
Vec3 SlotSymbolStrategy::LocalPosition() const { return ZodaDerira2::LocalPosition(*SlotSymbolObject); }
void SlotSymbolStrategy::SetLocalPosition(Vec3 position) { ZodaDerira2::SetLocalPosition(*SlotSymbolObject, position); }

void SlotSymbolValueStrategy::Init(SlotSymbolStrategy& symbol) { _textOverlay = symbol.SlotSymbolObject->Get<Label>(); }

} // namespace ZodaDerira2::Strategies
