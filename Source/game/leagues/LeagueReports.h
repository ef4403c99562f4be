#pragma once
// Reports of a club's result in a league event or season. When the event or season ends, the player receives a mail
// with the report and can claim the rewards. Reward tables and mail templates can use the report's fields:
//
//     "rewards": {"roll_strategy": "SelectAll", "table_entries": [
//         {"loot_type": "Resource", "resource": "resources.gold", "min_amount": "Rank == 1 ? 50 : 10"}]}
//     "messages": {"title": "^Your club has won place {Rank}!^"}
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"
#include "game/clubs/Guild.h"
#include "game/mail/MessageContent.h"

namespace Brackwen::Sim::Proto {
class ProtoLeagueEvent;
class ProtoLeagueEventSeason;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class LeagueEvent;
class LeagueEventSeason;

struct LeagueEventEndReport {
    LeagueEventEndReport() = default;
    LeagueEventEndReport(const MetaSimulation& sim, const LeagueEvent& event, const Guild::LeagueEventData& standing);

    ProtoRef<ProtoLeagueEvent> Proto;
    int32_t Rank = 0;
    int64_t Score = 0, MyContribution = 0;
    FixedPointNumber MyContributionPercent; // the player's share of the score; 0.25 is a quarter
    int32_t League = 0, LeagueAtEnd = 0;    // before and after promotion or demotion
    DateTime EndDate;
    std::string ScoreboardName, BucketID;

    bool operator==(const LeagueEventEndReport&) const = default;
    std::string ToString() const;
    static void Describe(DescriptionOf<LeagueEventEndReport>& type);
};

struct LeagueEventSeasonEndReport {
    LeagueEventSeasonEndReport() = default;
    LeagueEventSeasonEndReport(const LeagueEventSeason& season, const Guild::LeagueSeasonData& standing);

    ProtoRef<ProtoLeagueEventSeason> Proto;
    int32_t Rank = 0;
    int64_t Score = 0;
    int32_t LeagueReached = 0;
    DateTime EndDate;
    std::string ScoreboardName;

    bool operator==(const LeagueEventSeasonEndReport&) const = default;
    std::string ToString() const;
    static void Describe(DescriptionOf<LeagueEventSeasonEndReport>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class LeagueEventContext final : public MetaSimContext, public LeagueEventEndReport {
public:
    explicit LeagueEventContext(Ref<MetaSimulation> sim = {}, LeagueEventEndReport report = {})
        : MetaSimContext(std::move(sim)), LeagueEventEndReport(std::move(report)) {}
    static void Describe(DescriptionOf<LeagueEventContext>& type);

    Ref<ProtoLeagueEvent> Event() const; // called "Proto" in expressions
    std::string EndDateText() const;
    std::string LeagueAtEndName() const;

    const Culture* DateFormat = &InvariantCulture(); // rewards must not depend on the player's language
};

class LeagueSeasonContext final : public MetaSimContext, public LeagueEventSeasonEndReport {
public:
    explicit LeagueSeasonContext(Ref<MetaSimulation> sim = {}, LeagueEventSeasonEndReport report = {})
        : MetaSimContext(std::move(sim)), LeagueEventSeasonEndReport(std::move(report)) {}
    static void Describe(DescriptionOf<LeagueSeasonContext>& type);

    Ref<ProtoLeagueEventSeason> Season() const; // called "Proto" in expressions
    std::string EndDateText() const;

    const Culture* DateFormat = &InvariantCulture();
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Mail {

template<class TContext, class TReport> class LeagueMessageContent : public MessageContentDrivenByProto<TContext> {
public:
    using Base = MessageContentDrivenByProto<TContext>;

    LeagueMessageContent() = default;
    LeagueMessageContent(ProtoRef<typename Base::TemplateProto> proto, const Ref<MetaSimulation>& sim, TReport report)
        : Base(std::move(proto)), _metaSimRef(sim), _report(std::move(report)) {}
    const TReport& Report() const noexcept { return _report; }

protected:
    Ref<Object> CreateContext() const override {
        const auto context = New<TContext>(_metaSimRef.GetTarget(PersistentLoadOp::ReadOnly), _report);
        context->DateFormat = &LocalizedString::LocaleCultureInfo();
        return context;
    }

    PersistencyRef<MetaSimulation> _metaSimRef;
    TReport _report;
};

class LeagueEventMessageContent final : public LeagueMessageContent<Proto::LeagueEventContext, LeagueEventEndReport> {
public:
    using LeagueMessageContent::LeagueMessageContent;
    static void Describe(DescriptionOf<LeagueEventMessageContent>& type);
};
class LeagueEventSeasonMessageContent final
    : public LeagueMessageContent<Proto::LeagueSeasonContext, LeagueEventSeasonEndReport> {
public:
    using LeagueMessageContent::LeagueMessageContent;
    static void Describe(DescriptionOf<LeagueEventSeasonMessageContent>& type);
};

} // namespace Brackwen::Sim::Mail
