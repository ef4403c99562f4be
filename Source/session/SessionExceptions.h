#pragma once
// Exceptions for failures between the client and its server. OutOfSyncException and InvalidProtodataVersionException
// end the session: the player starts again from the server's state.
#include "content/Names.h"
#include "runtime/Exception.h"

namespace Brackwen::Client {

// Thrown if the server's state differs from the client's, or if a command can't be delivered.
QZ_EXCEPTION(OutOfSyncException, Exception, "out of sync");
QZ_EXCEPTION(InvalidProtodataVersionException, Exception, "InvalidProtodataVersionException");

// The reasons for which the server ends a session. If the server states its reason, the matching exception is the cause
// of the OutOfSyncException.
QZ_EXCEPTION(SessionReplacedException, Exception, "The player has begun another session.");
QZ_EXCEPTION(BannedUserException, Exception, "The player is banned.");
QZ_EXCEPTION(UnauthorizedException, Exception, "The server doesn't know the player any more.");

// The server's response to a client whose session has been replaced by another one.
inline constexpr std::string_view cSessionReplaced = "SessionReplaced";

QZ_EXCEPTION(OfflineServerException, Exception, "The offline server has failed.");
// Thrown if an offline player's saved state exists, but can't be read.
QZ_EXCEPTION(UnreadablePlayerException, IOException, "The player's state can't be read.");

// Thrown if the server refuses a command that it has to apply first. Nothing has changed; the caller decides what to
// do.
QZ_EXCEPTION(SoftServerFirstFailureException, Exception, "The server refused the command.");
QZ_EXCEPTION(SharedValuesNeedRefreshException, SoftServerFirstFailureException,
             "Shared values are out of date and need refreshing");

} // namespace Brackwen::Client
