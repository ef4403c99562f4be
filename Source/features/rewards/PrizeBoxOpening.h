#pragma once
// Opens the prize boxes that the player has won, one after another. A dialog shows the contents of each box. When the
// player has collected them, the next box is opened.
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

// `milestoneIndex` is -1 if there is none. `econSource` is used for boxes that were stored without a source.
Task<> OpenPrizeBoxes(MetaServices services, PrizeBoxes boxes, int32_t milestoneIndex, std::string econSource);

// No popup opens while the returned object exists, so that the player sees the rewards first.
Ref<Object> HoldPopups(UIActionRegistry& actions);

// For callers that open the boxes among these rewards themselves: removes the boxes from the player's pending chests,
// so that they aren't shown again later.
void ForgetPendingBoxes(const MetaServices& services, const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
