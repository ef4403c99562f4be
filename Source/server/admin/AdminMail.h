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

// Returns one record for each recipient, in the backend's form. The recipients are those of the uploaded list, and the
// given player. The list is empty if no mail was filled in. Throws if something is missing in the mail, or if the
// uploaded list has anything but players' ids.
JsonArray MailsOf(const JsonValue& submittedPage, std::optional<int64_t> player);

} // namespace Brackwen::Server
