#pragma once
// Lets a part of each symbol fly to a target, one after the other, such as coins to a purse. Then all parts return.
//
//     "Coins": {"Type": "DooberToTargetSymbolStrategy", "Strategies": {"ReelSet": "Reels"}, "Tags": {"TargetObj": "Purse"},
//               "MetaData": {"SymbolNameToDoober": "COIN", "StartDelay": 0.2, "Duration": 0.5}}
//     "wait Coins Play"
//
// The part is a hidden child of the symbol's look. It flies over all that the machine shows.
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class DooberToTargetSymbolStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<DooberToTargetSymbolStrategy>& type);
    Routine Play();

protected:
    void Destroyed() override { PutBack(); }

private:
    struct Flight {
        Handle<SceneObject> doober, home;
    };
    void PutBack();
    std::vector<Handle<SceneObject>> FindDoobers() const;

    Handle<ReelSetStrategy> ReelSet;
    std::string SymbolNameToDoober, DooberChildName = "Doober";
    Handle<SceneObject> TargetObj;
    float StartDelay = 0; // seconds before each flight
    float Duration = 0;   // seconds of each flight
    std::vector<Flight> _flights;
};

} // namespace ZodaDerira2::Strategies
