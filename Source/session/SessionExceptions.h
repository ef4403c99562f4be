#pragma once
// The exceptions for failures between the client and its server. The first two end the session: the player starts again
// from the server's state.
#include "content/Names.h"
#include "runtime/Exception.h"

namespace Brackwen::Client {

// The server's state differs from the client's, or a command can't be delivered.
QZ_EXCEPTION(OutOfSyncException, Exception, "out of sync");
QZ_EXCEPTION(InvalidProtodataVersionException, Exception, "InvalidProtodataVersionException");

// The reasons for which the server ends a session. If it names one, this exception is the cause of the
// OutOfSyncException.
QZ_EXCEPTION(SessionReplacedException, Exception, "The player has begun another session.");
QZ_EXCEPTION(BannedUserException, Exception, "The player is banned.");
QZ_EXCEPTION(UnauthorizedException, Exception, "The server doesn't know the player any more.");

// The server's answer to a client that continues a session after another one has replaced it.
inline constexpr std::string_view cSessionReplaced = "SessionReplaced";

QZ_EXCEPTION(OfflineServerException, Exception, "The offline server has failed.");
// The state of an offline player exists, but the device doesn't let the game read it.
QZ_EXCEPTION(UnreadablePlayerException, IOException, "The player's state can't be read.");

// The server refuses a command that it should apply first. Nothing has changed; the caller decides what to do.
QZ_EXCEPTION(SoftServerFirstFailureException, Exception, "The server refused the command.");
QZ_EXCEPTION(SharedValuesNeedRefreshException, SoftServerFirstFailureException,
             "Shared values are out of date and need refreshing");

} // namespace Brackwen::Client
