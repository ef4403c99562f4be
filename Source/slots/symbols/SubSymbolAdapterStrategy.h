#pragma once
// Shows sub-symbols (SubSymbols.h) at the places that the reply names: its "SubSymbols" have the index of a look for
// each reel and row, or -1.
//
//     "Badges": {"Type": "SubSymbolAdapterStrategy", "Strategies": {"SubSymbolAllocatorAdapter": "Allocator"},
//                "MetaData": {"BundleNameForAssets": "fruit", "SymbolPaths": ["Prefabs/One", "Prefabs/Two"]}},
//     "Allocator": {"Type": "SubSymbolAllocatorAdapterStrategy", "Strategies": {"ReelSet": "Reels"}},
//     "BadgeOverlay": {"Type": "SubSymbolOverlayStrategy", "Strategies": {"SubSymbolAdapter": "Badges"}}
//                                                  // among the CommonSubStrategies of the symbols
//     "wait Badges LoadAssets", "call Allocator Init"                           // when the stage begins
//     "call Allocator SpinResultRecieved"                                       // after each reply, before the stop
//
// While a reel turns, some of its symbols show random sub-symbols, too (FakeSymbolChance).
#include "slots/model/PlainModels.h"
#include "slots/symbols/SubSymbolAllocator.h"

namespace ZodaDerira2::Strategies {

// Tells all controllers of sub-symbols about a new result.
class SubSymbolAllocatorAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SubSymbolAllocatorAdapterStrategy>& type);
    void RegisterReelController(const Ref<SubSymbolReelController>& controller);

private:
    SubSymbolAllocator& Allocator() const { return Game().Service<SubSymbolAllocator>(); }
    void Init();
    void SpinResultRecieved();
    void ClaimInitialSubSymbols() { SpinResultRecieved(); }
    void DisplaySubSymbols();
    void Destroy() { Allocator().Destroy(); }

    Handle<ReelSetStrategy> ReelSet;
    std::vector<Ref<SubSymbolReelController>> _early; // the controllers that were registered before Init
    bool _hasInit = false;
};

class SubSymbolAdapterStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SubSymbolAdapterStrategy>& type);
    void FinalizeStrategy() override;
    void Destroyed() override { Destroy(); }

    int32_t ShouldShowSymbolAtIndex(int32_t reelIndex, int32_t rowIndex) const; // the index of the look, or -1
    Ref<SubSymbol> ClaimSymbol(SceneObject& anchor, bool isFake, int32_t count,
                               int32_t symbolIndex); // null until loaded
    void ReleaseSymbol(const SceneObject& anchor);

protected:
    // For each reel and row, the index of the look, or -1. Empty if the last places are still valid.
    virtual std::optional<NumberRows> PlacesInReply(); // called once for each reply
    virtual std::vector<Ref<SceneObject>> LooksToUse() const { return _looks; }
    Routine LoadAssets();

    std::string BundleNameForAssets;
    Words SymbolPaths;
    std::string LandedIdleState;          // a state of the animator: see SubSymbolConfigData
    std::vector<Ref<SceneObject>> _looks; // in the order of SymbolPaths; null for those that are missing
    Ref<SubSymbolFactory> _factory;       // null until they are loaded

private:
    bool HasAssets() const { return !BundleNameForAssets.empty() && !SymbolPaths.empty(); }
    Routine WaitAssetsLoad(); // also if LoadAssets is only called later
    void Destroy();

    Handle<SubSymbolAllocatorAdapterStrategy> SubSymbolAllocatorAdapter;
    std::string LandAnim;
    Vec3 SubSymbolOffset, SubSymbolScale;                            // a scale of zero means 1
    float FakeSymbolChance = 0.2f;                                   // for each symbol that passes by
    int32_t MinFakeSymbolReelIndex = 0, MaxFakeSymbolReelIndex = -1; // -1: to the last reel
    std::string SubSymbolSpinModelName = "SubsymbolSpinModelStrategy";

    Ref<SubSymbolReelController> _controller; // null after Destroy()
};

class SubSymbolOverlayStrategy : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SubSymbolOverlayStrategy>& type);
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;
    void HideSymbolOverlay(SlotSymbolStrategy& symbol) override;
    Routine CleanUp(SlotSymbolStrategy& symbol) override;
    void OnSpinStop(SlotSymbolStrategy& symbol) override;

protected:
    virtual void ShowSymbol(SlotSymbolStrategy& symbol, int32_t count, int32_t reelIndex, int32_t symbolIndex);

    Handle<SubSymbolAdapterStrategy> SubSymbolAdapter;

private:
    Dictionary<const SlotSymbolStrategy*, Ref<SubSymbol>> _shown;
};

// When a reel starts, hides the overlays of the symbols that the last reply has revealed on it.
class MysterySymbolOverlaySubStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<MysterySymbolOverlaySubStrategy>& type);
    Routine StartSpin(ReelSpinStrategy& spin) override;
};

} // namespace ZodaDerira2::Strategies
