#include "slots/symbols/SubSymbolAdapterStrategy.h"

#include "slots/model/SymbolModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SubSymbolAllocatorAdapterStrategy, AViewStrategy, (ReelSet),
            (Init, SpinResultRecieved, ClaimInitialSubSymbols, DisplaySubSymbols, Destroy))
QZ_STRATEGY(SubSymbolAdapterStrategy, AViewStrategy,
            (SubSymbolAllocatorAdapter, BundleNameForAssets, SymbolPaths, LandAnim, SubSymbolOffset, SubSymbolScale,
             FakeSymbolChance, MinFakeSymbolReelIndex, MaxFakeSymbolReelIndex, SubSymbolSpinModelName),
            (LoadAssets, WaitAssetsLoad, Destroy), "ShouldChangeSortingOrderOnAttach")
QZ_STRATEGY(SubSymbolOverlayStrategy, ASlotSymbolSubStrategy, (SubSymbolAdapter), ())
QZ_STRATEGY(MysterySymbolOverlaySubStrategy, AReelSpinSubStrategy, (), ())

void SubSymbolAllocatorAdapterStrategy::Init() {
    if (ReelSet) Allocator().SetupForGame(*ReelSet);
    for (const auto& controller : std::exchange(_early, {})) Allocator().RegisterReelController(controller);
    _hasInit = true;
}

void SubSymbolAllocatorAdapterStrategy::RegisterReelController(const Ref<SubSymbolReelController>& controller) {
    if (_hasInit)
        Allocator().RegisterReelController(controller);
    else
        _early.push_back(controller);
}

void SubSymbolAllocatorAdapterStrategy::SpinResultRecieved() {
    Allocator().SpinResultsReceived(Game().Host->AllocatedSubSymbols());
}
void SubSymbolAllocatorAdapterStrategy::DisplaySubSymbols() {
    if (ReelSet) ReelSet->DisplaySubSymbols({});
}

namespace {

// Keeps a copy of the sub-symbols in the latest result, because the models may change before all reels have stopped.
class RepliedSubSymbols final : public SubSymbolReelController {
public:
    using Reader = std::function<std::optional<NumberRows>()>;
    explicit RepliedSubSymbols(Reader read) : _read(std::move(read)) {}

    void ReadSpinResult() override {
        if (auto indexes = _read()) _lookIndexes = std::move(*indexes);
    }
    int32_t ShouldShowSymbolAtIndex(int32_t reel, int32_t row) const override {
        const bool isThere = reel >= 0 && reel < std::ssize(_lookIndexes) && row >= 0 &&
                             row < std::ssize(_lookIndexes[static_cast<size_t>(reel)]);
        return isThere ? _lookIndexes[static_cast<size_t>(reel)][static_cast<size_t>(row)] : -1;
    }

private:
    Reader _read;
    NumberRows _lookIndexes;
};

SceneObject& AnchorOf(const SlotSymbolStrategy& symbol) {
    return symbol.OverlayObject ? *symbol.OverlayObject : *symbol.SlotSymbolObject;
}

} // namespace

void SubSymbolAdapterStrategy::FinalizeStrategy() {
    _controller = New<RepliedSubSymbols>([self = Handle<SubSymbolAdapterStrategy>(this)] {
        return self ? self->ReadLookIndexes() : std::nullopt; // the allocator may outlive this strategy
    });
    if (SubSymbolAllocatorAdapter) SubSymbolAllocatorAdapter->RegisterReelController(_controller);
    On(CoreEvents::ON_DESTROY, &SubSymbolAdapterStrategy::Destroy);
}

std::optional<NumberRows> SubSymbolAdapterStrategy::ReadLookIndexes() {
    const auto model = Model<SubsymbolSpinModelStrategy>(SubSymbolSpinModelName);
    return model ? std::optional(model->SubSymbols) : std::nullopt;
}

Routine SubSymbolAdapterStrategy::LoadAssets() {
    if (!_controller || !HasAssets()) co_return;
    const Words paths = SymbolPaths;                   // a copy: a script may replace SymbolPaths during the waits
    std::vector<Ref<SceneObject>> looks(paths.size()); // null for missing looks, so that the others keep their indexes
    for (size_t i = 0; i < paths.size(); ++i) co_await Game().GetAsset(BundleNameForAssets, paths[i], looks[i]);
    _looks = std::move(looks);
    if (!_controller) co_return;
    const bool hasScale = SubSymbolScale != Vec3{};
    // If the looks are loaded again, the factory is kept, because its sub-symbols are still on the reels.
    if (!_factory)
        _factory =
            New<SubSymbolFactory>(SubSymbolConfigData{.SubSymbolOffset = SubSymbolOffset,
                                                      .SubSymbolScale = hasScale ? SubSymbolScale : Vec3{1, 1, 1},
                                                      .LandAnim = LandAnim,
                                                      .landedIdleState = LandedIdleState});
    _factory->Templates = LooksToUse();
}

Routine SubSymbolAdapterStrategy::WaitAssetsLoad() {
    while (_controller && !_factory && HasAssets()) co_await NextFrame();
}

void SubSymbolAdapterStrategy::Destroy() {
    _controller = nullptr;
    if (const auto factory = std::exchange(_factory, nullptr)) factory->Destroy();
}

int32_t SubSymbolAdapterStrategy::ShouldShowSymbolAtIndex(int32_t reelIndex, int32_t rowIndex) const {
    if (!_controller) return -1;
    if (reelIndex != -1 && rowIndex != -1) return _controller->ShouldShowSymbolAtIndex(reelIndex, rowIndex);
    const bool isInRange = reelIndex == -1 || (reelIndex >= MinFakeSymbolReelIndex &&
                                               (MaxFakeSymbolReelIndex == -1 || reelIndex <= MaxFakeSymbolReelIndex));
    return isInRange && Game().Random.Float() <= FakeSymbolChance ? 0 : -1;
}

Ref<SubSymbol> SubSymbolAdapterStrategy::ClaimSymbol(SceneObject& anchor, bool isFake, int32_t count,
                                                     int32_t symbolIndex) {
    const bool isKnown = _factory && symbolIndex >= 0 && symbolIndex < std::ssize(_factory->Templates);
    return isKnown ? _factory->Attach(anchor, isFake, count, symbolIndex) : nullptr;
}
void SubSymbolAdapterStrategy::ReleaseSymbol(const SceneObject& anchor) {
    if (_factory) _factory->Detach(anchor);
}

void SubSymbolOverlayStrategy::ShowSymbolOverlay(SlotSymbolStrategy& symbol) {
    if (!SubSymbolAdapter) return;
    const auto* reel = dynamic_cast<const SlotReelStrategy*>(symbol.GetParentStrategy());
    const int32_t row = symbol.ReelIndex == -1 ? -1 : symbol.RowIndex;
    const int32_t index = SubSymbolAdapter->ShouldShowSymbolAtIndex(reel ? reel->ReelIndex : symbol.ReelIndex, row);
    if (index >= 0) ShowSymbol(symbol, 1, symbol.ReelIndex, index);
}

void SubSymbolOverlayStrategy::ShowSymbol(SlotSymbolStrategy& symbol, int32_t count, int32_t reelIndex,
                                          int32_t symbolIndex) {
    HideSymbolOverlay(symbol); // a symbol has at most one sub-symbol
    const auto claimed = SubSymbolAdapter->ClaimSymbol(AnchorOf(symbol), reelIndex == -1, count, symbolIndex);
    if (!claimed) return;
    _shown.Add(&symbol, claimed);
    if (const auto& asset = claimed->Asset()) { // lets the art find its symbol even if OverlayObject isn't below it
        auto* place = asset->Get<SymbolOfArt>();
        (place ? *place : asset->Add<SymbolOfArt>()).Symbol = &symbol;
    }
}

void SubSymbolOverlayStrategy::HideSymbolOverlay(SlotSymbolStrategy& symbol) {
    if (_shown.Remove(&symbol)) SubSymbolAdapter->ReleaseSymbol(AnchorOf(symbol));
}
Routine SubSymbolOverlayStrategy::CleanUp(SlotSymbolStrategy& symbol) {
    HideSymbolOverlay(symbol);
    co_return;
}
void SubSymbolOverlayStrategy::OnSpinStop(SlotSymbolStrategy& symbol) {
    if (const auto* shown = _shown.Find(&symbol)) (*shown)->OnSpinStop();
}

Routine MysterySymbolOverlaySubStrategy::StartSpin(ReelSpinStrategy& spin) {
    const NumberRows rows = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PerReelRowIndicesForOverlay;
    const auto reel = static_cast<size_t>(spin.Reel->ReelIndex);
    if (reel < rows.size())
        for (const int32_t row : rows[reel])
            if (auto* symbol = spin.Reel->GetSlotSymbol(row))
                for (const auto& other : symbol->SubStrategies)
                    if (other) other->HideSymbolOverlay(*symbol);
    return Nothing();
}

} // namespace ZodaDerira2::Strategies
