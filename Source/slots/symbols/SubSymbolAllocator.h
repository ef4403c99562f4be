#pragma once
// Decides which places on the reels show sub-symbols. Its controllers know the places that the reply names. The host
// may add more sub-symbols to a spin, for which this class draws random places.
//
//     auto& places = game.Service<SubSymbolAllocator>();
//     places.SetupForGame(*reelSet);                           // skips its SubSymbolIgnoredSlotReelStrategies
//     places.RegisterReelController(badges);
//     places.SpinResultsReceived(game.Host->AllocatedSubSymbols());
//     if (places.ShouldShowSymbol({0, 2})) …                   // drawn for this spin
//     places.ControllerAt({0, 2});                             // of the sub-symbol that the reply has there, or null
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

    void SetupForGame(const Strategies::ReelSetStrategy& reelSet); // removes all controllers
    void RegisterReelController(const Ref<SubSymbolReelController>& controller);
    void SpinResultsReceived(int32_t subSymbols);
    void Destroy();

    bool ShouldShowSymbol(Place place) const { return std::ranges::find(_shown, place) != _shown.end(); }
    SubSymbolReelController* ControllerAt(Place place) const; // if there are several, the one with the lowest Priority

private:
    SlotGame& _game;
    std::vector<Place> _places, _shown;
    std::vector<Ref<SubSymbolReelController>> _controllers; // by their priority
};

} // namespace ZodaDerira2
