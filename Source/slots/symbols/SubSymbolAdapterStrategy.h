#pragma once
// Shows sub-symbols (SubSymbols.h) at the positions given by the host's reply. "SubSymbols" in the reply contains the
// index of a look for each reel and row, or -1.
//
//     "Badges": {"Type": "SubSymbolAdapterStrategy", "Strategies": {"SubSymbolAllocatorAdapter": "Allocator"},
//                "MetaData": {"BundleNameForAssets": "fruit", "SymbolPaths": ["Prefabs/One", "Prefabs/Two"]}},
//     "Allocator": {"Type": "SubSymbolAllocatorAdapterStrategy", "Strategies": {"ReelSet": "Reels"}},
//     "BadgeOverlay": {"Type": "SubSymbolOverlayStrategy", "Strategies": {"SubSymbolAdapter": "Badges"}}
//                                                  // among the CommonSubStrategies of the symbols
//     "wait Badges LoadAssets", "call Allocator Init"                       // when the stage begins
//     "call Allocator SpinResultRecieved"                                   // after each reply, before the reels stop
//
// While a reel spins, some of the passing symbols show a sub-symbol, too (FakeSymbolChance).
#include "slots/model/PlainModels.h"
#include "slots/symbols/SubSymbolAllocator.h"

namespace ZodaDerira2::Strategies {

// Notifies the controllers of all sub-symbols when a result arrives.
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
    std::vector<Ref<SubSymbolReelController>> _early; // controllers registered before Init
    bool _hasInit = false;
};

class SubSymbolAdapterStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SubSymbolAdapterStrategy>& type);
    void FinalizeStrategy() override;
    void Destroyed() override { Destroy(); }

    int32_t ShouldShowSymbolAtIndex(int32_t reelIndex, int32_t rowIndex) const; // the index of the look, or -1
    Ref<SubSymbol> ClaimSymbol(SceneObject& anchor, bool isFake, int32_t count,
                               int32_t symbolIndex); // returns null until the looks are loaded
    void ReleaseSymbol(const SceneObject& anchor);

protected:
    // Called once for each reply. Returns the index of the look for each reel and row, or -1 for no sub-symbol. If the
    // result is nullopt, the previous indexes remain valid.
    virtual std::optional<NumberRows> ReadLookIndexes();
    virtual std::vector<Ref<SceneObject>> LooksToUse() const { return _looks; }
    Routine LoadAssets();

    std::string BundleNameForAssets;
    Words SymbolPaths;
    std::string LandedIdleState;          // an animator state: see SubSymbolConfigData
    std::vector<Ref<SceneObject>> _looks; // in the order of SymbolPaths; null for missing looks
    Ref<SubSymbolFactory> _factory;       // null until the looks are loaded

private:
    bool HasAssets() const { return !BundleNameForAssets.empty() && !SymbolPaths.empty(); }
    Routine WaitAssetsLoad(); // may be called before LoadAssets
    void Destroy();

    Handle<SubSymbolAllocatorAdapterStrategy> SubSymbolAllocatorAdapter;
    std::string LandAnim;
    Vec3 SubSymbolOffset, SubSymbolScale;                            // a scale of zero means 1
    float FakeSymbolChance = 0.2f;                                   // probability for each passing symbol
    int32_t MinFakeSymbolReelIndex = 0, MaxFakeSymbolReelIndex = -1; // a maximum of -1 means the last reel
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

// When a reel starts, hides the overlays of its symbols that the last reply revealed.
class MysterySymbolOverlaySubStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<MysterySymbolOverlaySubStrategy>& type);
    Routine StartSpin(ReelSpinStrategy& spin) override;
};

} // namespace ZodaDerira2::Strategies
