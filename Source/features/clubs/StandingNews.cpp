#include "features/clubs/StandingNews.h"

#include "content/compiler/ProtoIDGen.h"
#include "engine/text/RichText.h"
#include "game/liveevents/ProtoToaster.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

using GuildStandingChangedEvent = Sim::Meta::Commands::GuildStandingChangedEvent;

// Returns the name of the notice in the content, or an empty string if the player caused the change.
static std::string NoticeOf(const GuildStandingChangedEvent& event) {
    using enum Guild::MemberRank;
    if (event.IsGuildGone) return "toasters.club_closed";
    if (!event.Now) return event.Before == Pending ? "toasters.club_refused" : "toasters.club_removed";
    if (event.Before == Pending) return "toasters.club_let_in";
    if (event.Before == Leader) return {}; // the player has made another member the leader
    static constexpr const char* cByRank[] = {"toasters.club_new_leader", "toasters.club_new_officer",
                                              "toasters.club_new_member", ""}; // asked to join a private club
    return cByRank[static_cast<size_t>(*event.Now)];
}

void ShowStandingNotice(Container& container, const GuildStandingChangedEvent& event, bool isSearching) {
    const MetaServices services(container);
    const std::string notice = NoticeOf(event);
    if (notice.empty()) return;
    const auto toaster = services.Resolver->GetByID<ProtoToaster>(ProtoIDGen::FromPath(notice));
    const std::string title = TextOf(toaster->TitleText()->Format(Engine::RichText::Escape(event.GuildName)));
    const std::string message = TextOf(toaster->MessageText());
    if (isSearching)
        return static_cast<void>(
            services.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, true));
    container.Resolve<ToasterManager>()->QueueToaster(
        {.title = title,
         .message = message,
         .iconName = toaster->IconImage,
         .backingName = toaster->BackingImage,
         .key = event.Now ? services.Player->Guild() : nullptr, // outdated once the player has left the club
         .onClick = [actions = services.Actions] { actions->TryTriggerAction("enter_club_state"); }});
}

} // namespace Brackwen::Client
