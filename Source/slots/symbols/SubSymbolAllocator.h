#pragma once
// Decides which positions on the reels show sub-symbols. Its controllers provide the positions given by the reply. The
// host may add more sub-symbols to a spin. These are placed at random.
//
//     auto& places = game.Service<SubSymbolAllocator>();
//     places.SetupForGame(*reelSet);                           // skips its SubSymbolIgnoredSlotReelStrategies
//     places.RegisterReelController(badges);
//     places.SpinResultsReceived(game.Host->AllocatedSubSymbols());
//     if (places.ShouldShowSymbol({0, 2})) …                   // whether this position was picked at random
//     places.ControllerAt({0, 2});                             // the controller whose sub-symbol is there, or null
#include "slots/reels/ReelSetStrategy.h"
#include "slots/symbols/SubSymbols.h"

namespace ZodaDerira2 {

class SubSymbolAllocator final : public Object {
public:
    struct Place {
        int32_t reel, row;
        bool operator==(const Place&) const = default;
    };
    explicit SubSymbolAllocator(SlotGame& game) : _game(game) {}

    void SetupForGame(const Strategies::ReelSetStrategy& reelSet); // also removes all controllers
    void RegisterReelController(const Ref<SubSymbolReelController>& controller);
    void SpinResultsReceived(int32_t subSymbols);
    void Destroy();

    bool ShouldShowSymbol(Place place) const { return std::ranges::find(_shown, place) != _shown.end(); }
    SubSymbolReelController* ControllerAt(Place place) const; // the controller with the lowest Priority, or null

private:
    SlotGame& _game;
    std::vector<Place> _places, _shown;
    std::vector<Ref<SubSymbolReelController>> _controllers; // sorted by priority when a result arrives
};

} // namespace ZodaDerira2
