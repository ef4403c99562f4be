#include "client/features/MetaScreens.h"

#include "client/features/ActionDialog.h"
#include "client/features/hud/HUDResourceSet.h"
#include "client/features/rewards/DailyRewardDialog.h"
#include "client/features/stickers/PostGameStickerBookPanel.h"
#include "core/injection/Container.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterMetaScreenTypes() {
    Types::Register({&TypeOf<ActionDialog>(), &TypeOf<ActionTimeline>(), &TypeOf<ActionWhenShown>(),
                     &TypeOf<DailyRewardDialog>(), &TypeOf<PostGameStickerBookPanel>()});
}

void InstallMetaScreens(Container& container) { container.AddSingle<HUDResourceSets, IHUDResourceSets>(); }

} // namespace Brackwen::Client
