#pragma once
// Opens the player's prize boxes one after another. A dialog shows the contents of each box. The next box opens after
// the player has collected them.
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

// `milestoneIndex` is -1 if the boxes don't belong to a milestone. `econSource` is used for boxes that were stored
// without a source.
Task<> OpenPrizeBoxes(MetaServices services, PrizeBoxes boxes, int32_t milestoneIndex, std::string econSource);

// Prevents popups from opening while the returned object exists, so that the player sees the rewards first.
Ref<Object> HoldPopups(UIActionRegistry& actions);

// Call this if you open the prize boxes in `loot` yourself, so that they aren't shown again later. Clears the player's
// pending chests, unless any of them also holds other rewards.
void ClearPendingBoxes(const MetaServices& services, const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
