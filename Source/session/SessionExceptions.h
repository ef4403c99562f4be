#pragma once
// The exceptions for failures between the client and its server. The first two end the session: the player starts again
// from the server's state.
#include "content/Names.h"
#include "runtime/Exception.h"

namespace Brackwen::Client {

// The server came to another state, or will never hear of a command.
QZ_EXCEPTION(OutOfSyncException, Exception, "out of sync");
QZ_EXCEPTION(InvalidProtodataVersionException, Exception, "InvalidProtodataVersionException");

// Why the server no longer answers a session, if it says so. It is the cause of an OutOfSyncException.
QZ_EXCEPTION(SessionReplacedException, Exception, "The player has begun another session.");
QZ_EXCEPTION(BannedUserException, Exception, "The player is banned.");
QZ_EXCEPTION(UnauthorizedException, Exception, "The server doesn't know the player any more.");

// The server's answer to a client that continues a session after another one has replaced it.
inline constexpr std::string_view cSessionReplaced = "SessionReplaced";

QZ_EXCEPTION(OfflineServerException, Exception, "The offline server has failed.");
// What an offline player has is there, but the device doesn't let the game read it.
QZ_EXCEPTION(UnreadablePlayerException, IOException, "The player's state can't be read.");

// The server refuses a command that it should apply first. Nothing has changed; the caller decides what to do.
QZ_EXCEPTION(SoftServerFirstFailureException, Exception, "The server refused the command.");
QZ_EXCEPTION(SharedValuesNeedRefreshException, SoftServerFirstFailureException,
             "Shared values are out of date and need refreshing");

} // namespace Brackwen::Client
