#pragma once
// Sub-symbols are small objects, such as badges or diamonds, that are attached to symbols and move with them.
//
//     SubSymbolFactory badges({.LandAnim = "Land"});
//     badges.Templates = {one, two, three};
//     const Ref<SubSymbol> badge = badges.Attach(*symbol.SlotSymbolObject, false, 1, 2);     // a copy of `three`
//     badges.Detach(*symbol.SlotSymbolObject);                                  // the next Attach may reuse `badge`
//
// A SubSymbolReelController provides the positions of sub-symbols, usually from the reply (SubSymbolAdapterStrategy.h).
#include "engine/animation/Animator.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct SubSymbolConfigData {
    Vec3 SubSymbolOffset;
    Vec3 SubSymbolScale{1, 1, 1};
    std::string LandAnim, PowerUpAnim, DooberAnim; // animator states for "landed", "poweredup" and "doobering"
    std::string landedIdleState;                   // SetAsset preserves this animator state
};

class SubSymbol : public Object {
public:
    explicit SubSymbol(SubSymbolConfigData config) : _config(std::move(config)) {}

    bool IsOn(const SceneObject& anchor) const { return _anchor.Get() == &anchor; }
    bool IsClaimed() const { return static_cast<bool>(_anchor); }
    const Ref<SceneObject>& Asset() const noexcept { return _asset; }

    void SetAsset(const Ref<SceneObject>& asset); // destroys the previous asset
    void Attach(SceneObject& anchor, bool isFake, int32_t count);
    void Detach();
    void OnSpinStop(); // plays LandAnim now and on every later Attach

    std::string State = "default"; // "default", "landed", "doobering" or "poweredup"
    bool IsFake = false;           // whether its symbol is outside the window
    int32_t Count = 1;

private:
    Animator* FindAnimator() const { return _asset ? _asset->GetBelow<Animator>() : nullptr; }
    void PlayState() const;
    void PutOnAnchor();

    const SubSymbolConfigData _config;
    Ref<SceneObject> _asset;
    Handle<SceneObject> _anchor;
};

class SubSymbolFactory : public Object {
public:
    explicit SubSymbolFactory(SubSymbolConfigData config = {}) : _config(std::move(config)) {}

    Ref<SubSymbol> Attach(SceneObject& anchor, bool isFake, int32_t count, int32_t assetIndex);
    void Detach(const SceneObject& anchor);
    // Replaces a template. All attached sub-symbols switch to the new look, even those that showed another template. If
    // `setAll` is true or `look` is null, unused sub-symbols switch, too.
    void SetNewAsset(const Ref<SceneObject>& look, bool setAll, int32_t assetIndex);

    void Destroy(); // also removes attached sub-symbols

    std::vector<Ref<SceneObject>> Templates;

private:
    const SubSymbolConfigData _config;
    std::vector<Ref<SubSymbol>> _subSymbols; // detached sub-symbols are reused
};

// Provides the positions of one kind of sub-symbol.
class SubSymbolReelController : public Object {
public:
    virtual void ReadSpinResult() = 0;                                            // reads the result from the models
    virtual int32_t ShouldShowSymbolAtIndex(int32_t reel, int32_t row) const = 0; // the index of the look, or -1
    int32_t Priority = 0;                                                         // lower values take precedence
};

} // namespace ZodaDerira2
