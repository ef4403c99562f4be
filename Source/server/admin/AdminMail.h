#pragma once
// Mail that administrators send to players, with chips, diamonds and boosts.
//
//     page.Set("Send Mail", MailForm(true));                         // asks for the recipients
//     answer.actions.Set("send_message", MailsOf(submittedPage, {}));
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Brackwen::Server {

using namespace Qz;

JsonObject MailForm(bool asksForRecipients);

// Returns one record for each recipient, in the backend's format, or an empty list if the form wasn't filled in. The
// recipients are `player` and the players in the uploaded list. Throws if the mail is incomplete, or if the uploaded
// list contains anything but players' ids.
JsonArray MailsOf(const JsonValue& submittedPage, std::optional<int64_t> player);

} // namespace Brackwen::Server
