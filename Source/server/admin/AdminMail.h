#pragma once
// Mail from administrators, with chips, diamonds and boosts for those who get it.
//
//     page.Set("Send Mail", MailForm(true));                         // asks for the recipients
//     answer.actions.Set("send_message", MailsOf(submittedPage, {}));
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Brackwen::Server {

using namespace Qz;

JsonObject MailForm(bool asksForRecipients);

// One record for each recipient, as the backend takes them: those of the uploaded list, and the given player. None if
// no mail was filled in. Raises if something is missing in it, or if the list has anything but players' ids.
JsonArray MailsOf(const JsonValue& submittedPage, std::optional<int64_t> player);

} // namespace Brackwen::Server
