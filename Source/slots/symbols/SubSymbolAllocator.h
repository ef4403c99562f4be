#pragma once
// Decides which places on the reels show sub-symbols. Its controllers know those in the reply; for those that the host
// has allotted to a spin, it draws random places.
//
//     auto& places = game.Service<SubSymbolAllocator>();
//     places.SetupForGame(*reelSet);                           // without the reels that it leaves out
//     places.RegisterReelController(badges);
//     places.SpinResultsReceived(game.Host->AllocatedSubSymbols());
//     if (places.ShouldShowSymbol({0, 2})) …                   // drawn for this spin
//     places.ControllerAt({0, 2});                             // has a sub-symbol there by the reply; may be null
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
    SubSymbolReelController* ControllerAt(Place place) const; // the first of several

private:
    SlotGame& _game;
    std::vector<Place> _places, _shown;
    std::vector<Ref<SubSymbolReelController>> _controllers; // by their priority
};

} // namespace ZodaDerira2
