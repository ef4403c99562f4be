#include "game/shared/BackendRequests.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim::Meta {

QZ_ENUMERATION(ModifyGroupIdOp, None, Set, Clear)
QZ_RECORD(ModifyGroupIdRequest, GroupId, Op)
QZ_SERIALIZED_RECORD(ScoreboardCreateParams, TopSize, CloseScoreboardTime, DeleteScoreboardTime, TieResolveType)
QZ_SERIALIZED_RECORD(ScoreboardHashMod, SetValue, Delta, InitialValue)
QZ_RECORD(RequestScoreboardUpdate, ScoreboardName, EntryId, Bucket, Delta, InitialValue, SetValue, Delete, GroupId,
          GroupBucket, CreateParams, GroupCreateParams, HashMods, GroupHashMods)

} // namespace Brackwen::Sim::Meta
