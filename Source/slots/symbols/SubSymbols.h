#pragma once
// Sub-symbols are small objects on the symbols of the reels, which move with them: a badge, a few diamonds.
//
//     SubSymbolFactory badges({.LandAnim = "Land"});
//     badges.Templates = {one, two, three};
//     const Ref<SubSymbol> badge = badges.Attach(*symbol.SlotSymbolObject, false, 1, 2);     // a copy of the third
//     badges.Detach(*symbol.SlotSymbolObject);                                  // the next Attach may use it again
//
// A SubSymbolReelController decides where they are, usually by the reply (SubSymbolAdapterStrategy.h).
#include "engine/animation/Animator.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct SubSymbolConfigData {
    Vec3 SubSymbolOffset;
    Vec3 SubSymbolScale{1, 1, 1};
    std::string LandAnim, PowerUpAnim, DooberAnim; // the animator's state for each value of State
    std::string landedIdleState;                   // if the animator is in this state, SetAsset keeps it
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
    void OnSpinStop(); // plays LandAnim, now and whenever this is attached again

    std::string State = "default"; // or "landed", "doobering", "poweredup"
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
    // Replaces a template, and the look of each sub-symbol that is on a symbol. With `setAll`, also that of unused
    // ones.
    void SetNewAsset(const Ref<SceneObject>& look, bool setAll, int32_t assetIndex);

    void Destroy(); // also removes the sub-symbols that are on symbols

    std::vector<Ref<SceneObject>> Templates;

private:
    const SubSymbolConfigData _config;
    std::vector<Ref<SubSymbol>> _subSymbols; // free ones are used again
};

// Knows where sub-symbols of one kind are.
class SubSymbolReelController : public Object {
public:
    virtual void TakeSpinResult() = 0;                                            // reads it from the models
    virtual int32_t ShouldShowSymbolAtIndex(int32_t reel, int32_t row) const = 0; // the index of the look, or -1
    int32_t Priority = 0;                                                         // lower ones are asked first
};

} // namespace ZodaDerira2
