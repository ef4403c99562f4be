#pragma once
// Opens the prize boxes that the player has won, one after another, each with a dialog that shows what was in it. It
// continues when the dialog of the last reward has closed.
//
//     PrizeBoxes boxes;
//     boxes[gold] += 2, boxes[silver] += 1;
//     ForgetTask(OpenPrizeBoxes(services, boxes, -1, "offers"));                  // gold 1 of 2, 2 of 2, silver 1 of 1
#include "features/MetaServices.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Sim::Proto {
class ProtoPrizeBox;
}

namespace Brackwen::Client {

using PrizeBoxes = Dictionary<Ref<Sim::Proto::ProtoPrizeBox>, int32_t>;

// `milestoneIndex` is -1 if there is none. `econSource` is the source of boxes that were stored without one.
Task<> OpenPrizeBoxes(MetaServices services, PrizeBoxes boxes, int32_t milestoneIndex, std::string econSource);

// No popup opens while the result lives: what the player has won comes first.
Ref<Object> HoldPopups(UIActionRegistry& actions);

// For callers that open the boxes among these rewards themselves: the boxes aren't shown again with the chests of the
// rounds.
void ForgetPendingBoxes(const MetaServices& services, const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
