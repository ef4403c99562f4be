#pragma once
// How other screens open the season pass, and what is shown after the player has bought the golden pass.
//
//     AddPassLinks(*deepLinks, container);
//     deepLinks->OpenLink("internal://intent/zidor_pass", {});
//     deepLinks->OpenLink("internal://intent/offer_zidor_pass", {{"entry", "popup_deep_link"}});
#include "core/injection/Container.h"
#include "features/links/DeepLinks.h"

namespace Brackwen::Client {

void AddPassLinks(DeepLinks& links, Container& services);

} // namespace Brackwen::Client
