#include "slots/symbols/SubSymbolAllocator.h"

namespace ZodaDerira2 {

void SubSymbolAllocator::SetupForGame(const Strategies::ReelSetStrategy& reelSet) {
    static constexpr int32_t cPaddings = 2; // a symbol above the window, and one below
    Destroy();
    const auto& reels = reelSet.SlotReelStrategies;
    const auto& ignored = reelSet.SubSymbolIgnoredSlotReelStrategies;
    for (size_t reel = 0; reel < reels.size(); ++reel)
        if (std::ranges::find(ignored, reels[reel]) == ignored.end())
            for (int32_t row = 0; row < std::ssize(reels[reel]->SlotSymbolStrategies) - cPaddings; ++row)
                _places.push_back({static_cast<int32_t>(reel), row});
}

void SubSymbolAllocator::Destroy() {
    _places.clear();
    _shown.clear();
    _controllers.clear();
}

void SubSymbolAllocator::RegisterReelController(const Ref<SubSymbolReelController>& controller) {
    if (controller) _controllers.push_back(controller);
}

void SubSymbolAllocator::SpinResultsReceived(int32_t subSymbols) {
    std::ranges::stable_sort(_controllers, {}, [](const auto& controller) { return controller->Priority; });
    for (const auto& controller : _controllers) controller->ReadSpinResult();
    std::vector<Place> left = _places;
    _shown.clear();
    for (; subSymbols > 0 && !left.empty(); --subSymbols) {
        const auto drawn = left.begin() + _game.Random.Range(0, static_cast<int32_t>(left.size()) - 1);
        _shown.push_back(*drawn);
        left.erase(drawn);
    }
}

SubSymbolReelController* SubSymbolAllocator::ControllerAt(Place place) const {
    for (const auto& controller : _controllers)
        if (controller->ShouldShowSymbolAtIndex(place.reel, place.row) >= 0) return controller.Get();
    return nullptr;
}

} // namespace ZodaDerira2
