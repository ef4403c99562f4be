#pragma once
// Requests from the simulation to the game's backend. The simulation can't access the backend directly. Instead, it
// publishes one of these events, and the server converts the event into a backend task (server/actions).
//
//     PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{groupID, ModifyGroupIdOp::Set});
//     sim.Publish(RequestScoreboardUpdate{.ScoreboardName = "league_5", .EntryId = "42_club", .Delta = 10});
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/time/TimeSpan.h"

#include <optional>

namespace Brackwen::Sim::Meta {

// Sets or clears the player's club in the backend. The club determines which club documents the player receives.
enum class ModifyGroupIdOp : int32_t { None, Set, Clear };
void Describe(DescriptionOf<ModifyGroupIdOp>& type);
struct ModifyGroupIdRequest {
    std::string GroupId;
    ModifyGroupIdOp Op = ModifyGroupIdOp::None;
    static void Describe(DescriptionOf<ModifyGroupIdRequest>& type);
};

// Settings for a scoreboard that is created by an update. Both times are relative to the start of the day of the
// update, and can exceed 24 hours.
struct ScoreboardCreateParams {
    std::optional<int64_t> TopSize;
    std::optional<TimeSpan> CloseScoreboardTime, DeleteScoreboardTime;
    std::string TieResolveType;
    static void Describe(DescriptionOf<ScoreboardCreateParams>& type);
};
// A change to one of the strings that an entry stores alongside its score.
struct ScoreboardHashMod {
    std::optional<std::string> SetValue;
    std::optional<std::string> Delta; // a number as text
    std::optional<std::string> InitialValue;
    static void Describe(DescriptionOf<ScoreboardHashMod>& type);
};
using ScoreboardHashMods = Dictionary<std::string, ScoreboardHashMod>;
struct RequestScoreboardUpdate {
    static constexpr std::string_view DEFAULT_BUCKET = "default";

    std::string ScoreboardName, EntryId;
    std::string Bucket; // empty for the default bucket
    std::optional<int64_t> Delta, InitialValue, SetValue;
    std::optional<bool> Delete;
    std::string GroupId, GroupBucket; // for the entry of the player's club
    std::optional<ScoreboardCreateParams> CreateParams, GroupCreateParams;
    ScoreboardHashMods HashMods, GroupHashMods;
    static void Describe(DescriptionOf<RequestScoreboardUpdate>& type);
};

} // namespace Brackwen::Sim::Meta
