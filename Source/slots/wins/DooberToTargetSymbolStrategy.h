#pragma once
// Makes a part of certain symbols fly to a target, such as coins to a purse. The parts start one after another. After
// the last one has arrived, all of them are hidden and returned to their symbols.
//
//     "Coins": {"Type": "DooberToTargetSymbolStrategy", "Strategies": {"ReelSet": "Reels"}, "Tags": {"TargetObj": "Purse"},
//               "MetaData": {"SymbolNameToDoober": "COIN", "StartDelay": 0.2, "Duration": 0.5}}
//     "wait Coins Play"
//
// The part is a hidden child of the symbol's look. While it flies, it is drawn above everything else in the machine.
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class DooberToTargetSymbolStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<DooberToTargetSymbolStrategy>& type);
    Routine Play();

protected:
    void Destroyed() override { ReturnDoobers(); }

private:
    struct Flight {
        Handle<SceneObject> doober, home;
    };
    void ReturnDoobers();
    std::vector<Handle<SceneObject>> FindDoobers() const;

    Handle<ReelSetStrategy> ReelSet;
    std::string SymbolNameToDoober, DooberChildName = "Doober";
    Handle<SceneObject> TargetObj;
    float StartDelay = 0; // seconds before each flight
    float Duration = 0;   // seconds of each flight
    std::vector<Flight> _flights;
};

} // namespace ZodaDerira2::Strategies
