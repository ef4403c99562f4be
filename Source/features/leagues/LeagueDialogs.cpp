#include "features/leagues/LeagueDialogs.h"

#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/clubs/ProtoGuild.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/GuiHelper.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using Sim::Proto::LeagueEventContext;
using Sim::Proto::ProtoGuild;
using Info = LeagueEventInfoDataProvider;
using Payouts = LeagueEventPayoutsDataProvider;
using Progress = LeagueEventSeasonProgressDataProvider;
namespace IDs = HardCodedProtoIDs;

QZ_SCREEN_DATA(Info::PageModelData, NamedModelCollection, _description, _image, _buttonText, _buttonAction,
               _descriptionShowing, _imageShowing, _buttonShowing)
QZ_SCREEN_DATA(Payouts::PayoutItemModel, NamedModelCollection, Name, Label, Icon, Amount, Size)
QZ_SCREEN_DATA(Payouts::PayoutRangeModel, NamedModelCollection, RankText, PreviewRank, Rewards)
QZ_SCREEN_DATA(Payouts::LeagueEventPayoutGroupModel, NamedModelCollection, LeagueIcon, LeagueName, IsCurrentLeague,
               PayoutItems)
QZ_SCREEN_DATA(Progress::SeasonProgressItemModel, NamedModelCollection, Index, Label, IsComplete, IsCurrent, IsLast)

// The event's explanation.

void Info::Describe(DescriptionOf<Info>& type) {
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("_leagueEventInfoPages", &Info::_leagueEventInfoPages);
}

Info::PageModelData::PageModelData(const Sim::Proto::ProtoLeagueEvent::EventInfo& page)
    : _description(Translated(page.Description)), _image(page.Image), _buttonText(Translated(page.ButtonText)),
      _buttonAction(page.ButtonAction), _descriptionShowing(!page.Description.empty()),
      _imageShowing(!page.Image.empty()), _buttonShowing(!page.ButtonText.empty()) {}

void Info::Initialize(const Ref<IIntent>& intent) {
    const auto infoIntent = intent.As<LeagueEventInfoIntent>();
    const auto event = infoIntent ? infoIntent->LeagueEvent->Proto() : nullptr;
    if (!event) return;
    for (const auto& page : event->EventInfoPages) _leagueEventInfoPages->Add(New<PageModelData>(*page));
}

// The prizes.

void Payouts::Describe(DescriptionOf<Payouts>& type) {
    using Self = Payouts;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, CurrentLeagueIndex, PayoutGroups)
}

static std::string LabelOf(const Sim::PotentialLoot& loot) {
    if (loot.lootType == LootType::GlobalPowerup) return UI::GuiHelper::GetFriendlyTimeString(loot.Time, false, 1);
    if (loot.lootType == LootType::PlayerTitleOption) return loot.FriendlyName;
    return loot.LowerRange > 1 ? Format(DeviceCulture(), "{0:N0}", loot.LowerRange) : "";
}

Payouts::PayoutItemModel::PayoutItemModel(const Sim::PotentialLoot& loot)
    : Name(loot.FriendlyName), Label(LabelOf(loot)), Icon(loot.ImageResourceId), Amount(loot.LowerRange),
      Size(loot.LowerRange <= 1      ? 2
           : loot.LowerRange < 10000 ? 1
                                     : 0) {}

void Payouts::Initialize(const Ref<IIntent>& intent) {
    const auto payoutsIntent = intent.As<LeagueEventPayoutsIntent>();
    if (!payoutsIntent || !payoutsIntent->ProtoLeagueEvent) return;
    CurrentLeagueIndex->Set(Services().Player->Guild()->Descriptor.LeagueIndex);
    const auto leagues = static_cast<int32_t>(Services().Content<ProtoGuild>(IDs::Guilds::Collection)->Leagues.size());
    for (int32_t league = leagues - 1; league >= 0; --league)
        PayoutGroups->Add(GroupOf(payoutsIntent->ProtoLeagueEvent, league));
}

Ref<Payouts::LeagueEventPayoutGroupModel> Payouts::GroupOf(const Ref<Sim::Proto::ProtoLeagueEvent>& event,
                                                           int32_t league) const {
    auto group = New<LeagueEventPayoutGroupModel>();
    const auto proto = Services().Content<ProtoGuild>(IDs::Guilds::Collection)->GetProtoLeague(league);
    group->LeagueIcon->Set(proto->Icon);
    group->LeagueName->Set(TextOf(proto->Name));
    group->IsCurrentLeague->Set(league == CurrentLeagueIndex->Value());
    for (const auto& range : Services().Content<ProtoMiscellaneous>(IDs::Misc)->LeagueEventPayoutPreviewRanges) {
        const auto places = New<PayoutRangeModel>();
        places->RankText->Set(TextOf(range->Label));
        places->PreviewRank->Set(range->PreviewRank);
        Sim::Meta::LeagueEventEndReport example; // the report of a club that finished at this rank
        example.Proto = event;
        example.Rank = range->PreviewRank;
        example.Score = example.MyContribution = 10000;
        example.MyContributionPercent = FixedPointNumber::One;
        example.League = example.LeagueAtEnd = league;
        if (event->Rewards)
            for (const auto& loot :
                 Sim::PreviewLoot(*event->Rewards, New<LeagueEventContext>(Services().Player, example)))
                places->Rewards->Add(New<PayoutItemModel>(loot));
        group->PayoutItems->Add(places);
    }
    return group;
}

// The season.

void Progress::Describe(DescriptionOf<Progress>& type) {
    using Self = Progress;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SeasonProgressItems, EventsRemaining, SeasonScoreboardEntries, MyGuildScoreboardEntry,
            SeasonScoreboardIsLoading)
}

// An event in its cooldown counts as completed, but is still the current event.
void Progress::Initialize(const Ref<IIntent>& intent) {
    const auto progressIntent = intent.As<LeagueEventSeasonProgressIntent>();
    if (!progressIntent) return;
    const Sim::Meta::LeagueEvent& event = *progressIntent->CurrentLeagueEvent;
    const int32_t done = event.EventIndex() + event.InCooldown();
    const int32_t count = std::max(progressIntent->LeagueEventSeason->EventCount(), done);
    EventsRemaining->Set(std::max(count - done, 0));
    for (int32_t i = 0; i < count; ++i)
        SeasonProgressItems->Add(New<SeasonProgressItemModel>(i, std::max(event.EventIndex(), 0), count));
    MyGuildScoreboardEntry =
        New<GuildScoreboardEntryModel>(Services().Resolver, Services().Content<ProtoGuild>(IDs::Guilds::Collection));
    DeferredClient::ForgetTask(FetchScoreboard(progressIntent->LeagueEventSeason));
}

void Progress::OnRemove() {
    _isClosed = true;
    MetaDataProvider::OnRemove();
}

Task<> Progress::FetchScoreboard(Ref<Sim::Meta::LeagueEventSeason> season) {
    const Ref<Container> container = _container.Lock();
    const std::string club = Services().Player->Guild()->Descriptor.GroupId;
    SeasonScoreboardIsLoading->Set(true);
    const auto fetch = container->Resolve<ScoreboardsClient>()->GetLeagueEventScoreboard(
        {.ScoreboardName = season->SeasonScoreboardName(),
         .Count = Sim::Meta::LeagueEventSeason::SEASON_SCOREBOARD_TOP_SIZE,
         .AlwaysIncludeEntryId = club});
    co_await fetch.End();
    SeasonScoreboardIsLoading->Set(false);
    if (fetch.HasFailed())
        co_return container->Resolve<ExceptionManager>()->HandleException(fetch.Failure(),
                                                                          ExceptionPresentation::Minor);
    const auto proto = season->Proto();
    if (_isClosed || !proto) co_return;
    for (const GuildScoreboardEntry& row : fetch.Result()) {
        if (row.Id == club) MyGuildScoreboardEntry->Set(row, proto->ScoreIcon, true);
        if (row.Rank > Sim::Meta::LeagueEventSeason::SEASON_SCOREBOARD_TOP_SIZE) continue;
        const auto entry = New<GuildScoreboardEntryModel>(Services().Resolver,
                                                          Services().Content<ProtoGuild>(IDs::Guilds::Collection));
        entry->Set(row, proto->ScoreIcon, row.Id == club);
        SeasonScoreboardEntries->Add(entry);
    }
}

} // namespace Brackwen::Client
