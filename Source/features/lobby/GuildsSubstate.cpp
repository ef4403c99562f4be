#include "features/lobby/GuildsSubstate.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

static std::vector<TypeAndIntent> ProvidersOf(Container& services) {
    const auto clubs = services.TryResolve<IClubs>();
    return clubs ? clubs->DataProviders() : std::vector<TypeAndIntent>();
}

GuildsSubstate::GuildsSubstate(const Ref<Container>& services)
    : PanelSubstate("GuildsSubstate", {"Guild/Guilds", "Guild/GuildChat"}, services, ProvidersOf(*services)),
      _clubs(services->TryResolve<IClubs>()) {}

void GuildsSubstate::Init() {
    if (!_clubs) return; // without the service, the clubs can't be opened
    PanelSubstate::Init(nullptr);
    StartChat();
}

Ref<MetaSimulation> GuildsSubstate::Player() const {
    return _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
}

bool GuildsSubstate::IsClubBingoLocked() const {
    const auto misc = Player()->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc && ProtoMiscellaneous::IsMet(misc->ClubZidorLocked, Player());
}

void GuildsSubstate::StartChat() const {
    const Ref<Guild> club = Player()->Guild();
    if (_clubs && club->PlayerIsMember()) _clubs->StartChat(club->Descriptor.ChatChannel);
}

bool GuildsSubstate::CanEnter() const {
    if (!_clubs) QzLogger::LogError("GuildsSubstate", "No GuildDataProvider found");
    return static_cast<bool>(_clubs);
}

void GuildsSubstate::EnterSubstate(const std::string& page) {
    ShowPanels();
    DeferredClient::ForgetTask(Open(page));
}

Task<> GuildsSubstate::Open(std::string page) {
    const int32_t visit = ++_visits;
    const bool isLoading = Player()->Guild()->IsValid();
    if (isLoading) _ui->UIActionRegistry->TryTriggerAction("show_ball_loading", LoadingMessages::Loading);
    const Task<> synced = _clubs->Sync();
    co_await synced.End();
    // If a link has taken the player elsewhere, it has already closed this loading screen. Another loading screen may
    // be open now and must stay open.
    const bool isHere = visit == _visits;
    if (isLoading && isHere) Trigger("hide_ball_loading"); // even if the sync has failed
    if (synced.HasFailed()) std::rethrow_exception(synced.Failure());
    if (!isHere) co_return;
    ShowHome();
    const bool isMember = Player()->Guild()->PlayerIsMember();
    // The requested page is opened last, because the pages that ShowHome opens would hide it.
    if (page == "league" && isMember) Trigger("guild_show_league_event_page");
    if (page == "chat" && isMember && Player()->Player()->IsNameSet()) // players without a name are asked for one first
        Trigger("guild_show_chat");
    if (page == "join") Trigger("guild_show_join_page");
}

void GuildsSubstate::ShowHome() const {
    const bool hasName = Player()->Player()->IsNameSet(); // required, because the other members see it
    if (!hasName || !Player()->Guild()->PlayerIsMember()) {
        Trigger("guild_show_home_page");
        Trigger("guild_show_search_page");
        if (!hasName) Trigger("request_name");
        return;
    }
    StartChat();
    Trigger("guild_hide_home_page");
    Trigger("show_chat");
    if (!IsClubBingoLocked()) Trigger("show_club_zidor");
}

void GuildsSubstate::LeaveSubstate() {
    ++_visits;
    Trigger("hide_club_zidor");
    Trigger("close_chat");
    HidePanels();
}

void GuildsSubstate::Cleanup() {
    if (!_clubs) return;
    _clubs->EndChat();
    PanelSubstate::Cleanup();
}

} // namespace Brackwen::Client
