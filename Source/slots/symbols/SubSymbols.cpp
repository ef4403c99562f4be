#include "slots/symbols/SubSymbols.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

void SubSymbol::PlayState() const {
    if (State == "landed") PlayAnimation(FindAnimator(), _config.LandAnim);
    if (State == "doobering") PlayAnimation(FindAnimator(), _config.DooberAnim);
    if (State == "poweredup") PlayAnimation(FindAnimator(), _config.PowerUpAnim);
}

void SubSymbol::PutOnAnchor() {
    if (!_asset || !_anchor) return;
    SetLayer(*_asset, _anchor->Layer);
    SetLocalPosition(*_asset, _config.SubSymbolOffset);
    _asset->Place.scale = {_config.SubSymbolScale.x, _config.SubSymbolScale.y};
    _asset->SetParent(_anchor.Get()); // as the last child, it is drawn above the symbol
    _asset->SetActive(true);
    InitializeArt(*_asset);
}

void SubSymbol::SetAsset(const Ref<SceneObject>& asset) {
    const auto* animator = FindAnimator();
    const bool isResting = animator && !_config.landedIdleState.empty() && animator->State() == _config.landedIdleState;
    if (const Ref<SceneObject> old = std::exchange(_asset, asset); old && old->GetWorld())
        old->GetWorld()->Destroy(*old);
    PutOnAnchor();
    if (isResting)
        PlayAnimation(FindAnimator(), _config.landedIdleState);
    else if (_anchor)
        PlayState();
}

void SubSymbol::Attach(SceneObject& anchor, bool isFake, int32_t count) {
    _anchor = &anchor;
    IsFake = isFake;
    Count = count;
    PutOnAnchor();
    PlayState();
}

void SubSymbol::Detach() {
    if (_asset) _asset->SetParent(nullptr);
    _anchor = {};
    Count = 1;
}

void SubSymbol::OnSpinStop() {
    State = "landed";
    PlayState();
}

static Ref<SceneObject> CopyOf(const Ref<SceneObject>& look) { return look ? look->Instantiate(nullptr) : look; }

Ref<SubSymbol> SubSymbolFactory::Attach(SceneObject& anchor, bool isFake, int32_t count, int32_t assetIndex) {
    const auto free = std::ranges::find_if(_subSymbols, [](const auto& other) { return !other->IsClaimed(); });
    const Ref<SubSymbol> subSymbol = free == _subSymbols.end() ? New<SubSymbol>(_config) : *free;
    if (free == _subSymbols.end()) _subSymbols.push_back(subSymbol);
    const Ref<SceneObject>& look = Templates.at(static_cast<size_t>(assetIndex));
    const bool hasLook = subSymbol->Asset() && look && subSymbol->Asset()->Name == look->Name;
    if (!hasLook) subSymbol->SetAsset(CopyOf(look));
    subSymbol->Attach(anchor, isFake, count);
    return subSymbol;
}

void SubSymbolFactory::Detach(const SceneObject& anchor) {
    const auto found = std::ranges::find_if(_subSymbols, [&](const auto& other) { return other->IsOn(anchor); });
    if (found != _subSymbols.end()) (*found)->Detach();
}

void SubSymbolFactory::SetNewAsset(const Ref<SceneObject>& look, bool setAll, int32_t assetIndex) {
    Templates.at(static_cast<size_t>(assetIndex)) = look;
    for (const auto& subSymbol : _subSymbols)
        if (setAll || !look || subSymbol->IsClaimed()) subSymbol->SetAsset(CopyOf(look));
}

void SubSymbolFactory::Destroy() {
    for (const auto& subSymbol : std::exchange(_subSymbols, {})) {
        subSymbol->SetAsset({});
        subSymbol->Detach();
    }
}

} // namespace ZodaDerira2
