#pragma once
// The links that other screens use to open the season pass, and the panel shown after the golden pass has been bought.
//
//     AddPassLinks(*deepLinks, container);
//     deepLinks->OpenLink("internal://intent/zidor_pass", {});
//     deepLinks->OpenLink("internal://intent/offer_zidor_pass", {{"entry", "popup_deep_link"}});
#include "core/injection/Container.h"
#include "features/links/DeepLinks.h"

namespace Brackwen::Client {

void AddPassLinks(DeepLinks& links, Container& services);

} // namespace Brackwen::Client
