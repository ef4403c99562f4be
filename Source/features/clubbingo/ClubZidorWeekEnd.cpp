// The summary of the previous week. Players see its pages on their first visit after that week.
#include "core/logging/QzLogger.h"
#include "features/awards/AwardRows.h"
#include "features/clubbingo/ClubZidorDataProvider.h"
#include "screens/frame/TaskExtensions.h"

#include <numeric>
#include <random>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Counts = ClubZidorSharedView::CountsByMember;

static constexpr size_t cShownMembers = 5, cBest = 3;

static int32_t CountOf(const Counts& counts, int64_t member) {
    const int32_t* const found = counts.Find(member);
    return found ? *found : 0;
}
static int32_t Sum(const Counts& counts) {
    return std::accumulate(counts.begin(), counts.end(), 0,
                           [](int32_t sum, const auto& each) { return sum + each.second; });
}

void ClubZidorDataProvider::HandleGameEnded() {
    const Ref<ClubZidorSharedView> club = _manager->SharedView() ? _manager->SharedView() : New<ClubZidorSharedView>();
    const Counts& contributions = club->PreviousGame_MemberContributions;
    const Counts& blackouts = club->PreviousGame_MemberBlackouts;
    _weekResults_playerResults_playerContribution->Set(CountOf(contributions, _manager->Qzid()));
    _weekResults_playerResults_playerBlackouts->Set(CountOf(blackouts, _manager->Qzid()));
    _weekResults_playerResults_playerPortrait->Set(*_manager->Player(), *Services().Resolver);
    _weekResults_clubResults_clubContributions->Set(Sum(contributions));
    _weekResults_clubResults_clubBlackouts->Set(Sum(blackouts));
    _weekResults_clubResults_clubPortraits->Clear();
    _weekResults_topThree_players->Clear();
    _isInEndWeekFlow->Set(true);
    _weekResults_CurrentPage->Set(static_cast<int32_t>(WeekResultPages::Intro));
    Trigger("presentation_sequence_running");
    PlaySound("Play_ui_club_zidor_end_flow_start");

    std::vector<int64_t> members, best;
    for (const auto& [id, contribution] : contributions) {
        members.push_back(id);
        if (contribution > 0) best.push_back(id);
    }
    std::ranges::stable_sort(best, std::greater(), [&](int64_t id) { return contributions.At(id); });
    std::ranges::shuffle(members, std::minstd_rand(std::random_device()()));
    best.resize(std::min(best.size(), cBest));
    members.resize(std::min(members.size(), cShownMembers));
    ForgetTask(ShowPlayersOfWeek(std::move(best), std::move(members)));
}

// Players whose profile can't be found are left out.
Task<> ClubZidorDataProvider::ShowPlayersOfWeek(std::vector<int64_t> best, std::vector<int64_t> members) {
    const auto people = _container.Lock()->TryResolve<SocialPlayerManager>();
    if (!people) co_return;
    std::vector<int64_t> ids = members;
    for (const int64_t id : best)
        if (std::ranges::find(members, id) == members.end()) ids.push_back(id);
    Dictionary<int64_t, Ref<SocialPlayerProfile>> profiles;
    for (const auto& profile : co_await people->FindProfiles(ids, true)) profiles[profile->Qzid()] = profile;

    // If the player has left the page and returned, the response for the earlier visit may have filled these lists.
    _weekResults_clubResults_clubPortraits->Clear();
    _weekResults_topThree_players->Clear();
    for (const int64_t id : members) {
        const auto* const profile = profiles.Find(id);
        if (!profile) {
            QzLogger::LogDebug("Clubs", "[CLUB ZIDOR] Didn't get social for random player: {0}", id);
            continue;
        }
        const auto portrait = New<PlayerPortraitModel>();
        portrait->Set(**profile, *Services().Resolver);
        _weekResults_clubResults_clubPortraits->Add(portrait);
    }
    for (int32_t place = 0; const int64_t id : best) {
        ++place;
        const auto* const profile = profiles.Find(id);
        if (!profile) {
            QzLogger::LogDebug("Clubs", "[CLUB ZIDOR] Didn't get social for top player: {0}", place);
            continue;
        }
        const auto row = New<LeaderBoardPlayerModel>((*profile)->Name, place);
        row->IsPlayer->Set(id == _manager->Qzid());
        row->Title->Set(Sim::Meta::Player::GetTitleText((*profile)->PreTitle, (*profile)->PostTitle));
        row->Portrait->Set(**profile, *Services().Resolver);
        if (!(*profile)->BadgeSet) row->Portrait->BadgeImage->Set("");
        _weekResults_topThree_players->Add(row);
    }
}

void ClubZidorDataProvider::OnAdvanceEndWeekSummaryPage() {
    if (!_isInEndWeekFlow->Value()) return;
    auto page = static_cast<WeekResultPages>(_weekResults_CurrentPage->Value() + 1);
    const bool hasBest = _weekResults_clubResults_clubContributions->Value() > 0;
    if (page == WeekResultPages::TopThree && !hasBest) page = WeekResultPages::Outro;
    if (page <= WeekResultPages::Outro) {
        if (page == WeekResultPages::Outro) PlaySound("Play_ui_club_zidor_end_flow_end");
        return static_cast<void>(_weekResults_CurrentPage->Set(static_cast<int32_t>(page)));
    }
    PlaySound("Play_ui_club_zidor_start");
    _isInEndWeekFlow->Set(false);
    _weekResults_CurrentPage->Set(static_cast<int32_t>(WeekResultPages::None));
    Trigger("presentation_sequence_complete");
    _manager->ResolveEndWeekFlow();
    Trigger("club_zidor_week_end_finish",
            _manager->UnseenBallCalls < 1 ? ClubZidorMode::CallBalls : ClubZidorMode::ResolveClubmateBalls);
}

} // namespace Brackwen::Client
