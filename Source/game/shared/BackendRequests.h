#pragma once
// Requests from the simulation to the game's backend, which it can't reach itself. The simulation publishes one of
// these events, and the server turns it into a task for the backend (server/actions).
//
//     PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{groupID, ModifyGroupIdOp::Set});
//     sim.Publish(RequestScoreboardUpdate{.ScoreboardName = "league_5", .EntryId = "42_club", .Delta = 10});
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/time/TimeSpan.h"

#include <optional>

namespace Brackwen::Sim::Meta {

// Sets or clears the player's club in the backend. The player gets the documents of this club.
enum class ModifyGroupIdOp : int32_t { None, Set, Clear };
void Describe(DescriptionOf<ModifyGroupIdOp>& type);
struct ModifyGroupIdRequest {
    std::string GroupId;
    ModifyGroupIdOp Op = ModifyGroupIdOp::None;
    static void Describe(DescriptionOf<ModifyGroupIdRequest>& type);
};

// The settings of a scoreboard that the update creates. Both times are counted from the start of the day of the update,
// and may be longer than a day.
struct ScoreboardCreateParams {
    std::optional<int64_t> TopSize;
    std::optional<TimeSpan> CloseScoreboardTime, DeleteScoreboardTime;
    std::string TieResolveType;
    static void Describe(DescriptionOf<ScoreboardCreateParams>& type);
};
// A change to one of the strings that an entry stores beside its score.
struct ScoreboardHashMod {
    std::optional<std::string> SetValue;
    std::optional<std::string> Delta; // a number
    std::optional<std::string> InitialValue;
    static void Describe(DescriptionOf<ScoreboardHashMod>& type);
};
using ScoreboardHashMods = Dictionary<std::string, ScoreboardHashMod>;
struct RequestScoreboardUpdate {
    static constexpr std::string_view DEFAULT_BUCKET = "default";

    std::string ScoreboardName, EntryId;
    std::string Bucket; // empty: the default one
    std::optional<int64_t> Delta, InitialValue, SetValue;
    std::optional<bool> Delete;
    std::string GroupId, GroupBucket; // for the entry of the player's club
    std::optional<ScoreboardCreateParams> CreateParams, GroupCreateParams;
    ScoreboardHashMods HashMods, GroupHashMods;
    static void Describe(DescriptionOf<RequestScoreboardUpdate>& type);
};

} // namespace Brackwen::Sim::Meta
