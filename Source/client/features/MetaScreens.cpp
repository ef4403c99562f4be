#include "client/features/MetaScreens.h"

#include "client/features/ActionDialog.h"
#include "client/features/account/InitSocialMessageBoxDataProvider.h"
#include "client/features/clubbingo/ClubZidorDialog.h"
#include "client/features/hud/HUDResourceSet.h"
#include "client/features/news/MOTDDialog.h"
#include "client/features/pass/PassLinks.h"
#include "client/features/pass/PassRoundel.h"
#include "client/features/quests/QuestsPanel.h"
#include "client/features/rewards/DailyRewardDialog.h"
#include "client/features/settings/SettingsDialog.h"
#include "client/features/stickers/PostGameStickerBookPanel.h"
#include "core/injection/Container.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterMetaScreenTypes() {
    Types::Register({&TypeOf<ActionDialog>(), &TypeOf<ActionTimeline>(), &TypeOf<ActionWhenShown>(),
                     &TypeOf<ActionTrigger>(), &TypeOf<QuestsPanel>(), &TypeOf<DailyRewardDialog>(),
                     &TypeOf<PostGameStickerBookPanel>()});
    Types::Register(
        {&TypeOf<ClubZidorDialog>(), &TypeOf<ClubZidorEndWeekFlowPage>(), &TypeOf<ClubZidorBallTemplate>()});
    Types::Register({&TypeOf<SettingsDialog>(), &TypeOf<MOTDDialog>(), &TypeOf<InitSocialMessageBoxPanel>()});
    Types::Register({&TypeOf<NewSeasonBadge>()});
}

void InstallMetaScreens(Container& container) {
    container.AddSingle<HUDResourceSets, IHUDResourceSets>();
    container.AddSingle<DeepLinks>([](Container& services) {
        const auto links = New<DeepLinks>();
        AddPassLinks(*links, services);
        return links;
    });
    container.AddSingle<IDeepLinks>([](Container& c) -> Ref<IDeepLinks> { return c.Resolve<DeepLinks>(); });
}

} // namespace Brackwen::Client
