#include "server/admin/AdminMail.h"

#include "game/HardCodedProtoIDs.h"
#include "runtime/collections/HashSet.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "server/admin/AdminForm.h"

namespace Brackwen::Server {

namespace IDs = HardCodedProtoIDs;

// The ids of the fields for a mail, in the form and in the submitted page.
static constexpr char cSubjectID[] = "subject", cBodyID[] = "body", cExpirationID[] = "expiration",
                      cSourceSinkID[] = "source_sink_name", cContentsID[] = "contents",
                      cRecipientQZIDsID[] = "recipient_qzids";
static constexpr char cDiamondsID[] = "diamonds", cChipsID[] = "chips", cAuthHintID[] = "auth_hint",
                      cAuthDaubID[] = "auth_daub", cPassPointID[] = "pass_point", cEventBoostID[] = "event_boost";

JsonObject MailForm(bool asksForRecipients) {
    using namespace AdminForm;
    const JsonObject contents{
        {cDiamondsID, Number(0, {.step = 50}, {.name = "Diamonds"})},
        {cChipsID, Number(0, {.step = 10'000}, {.name = "Chips"})},
        {cAuthHintID, Number(0, {.max = 7}, {.name = "Auth Hint (hours)"})},
        {cPassPointID, Number(0, {}, {.name = "Crown Berries"})},
        {cEventBoostID, Number(0, {}, {.name = "Event Booster (hours)"})},
    };
    JsonObject mail{
        {cSubjectID, Text("", {.name = "Subject"})},
        {cBodyID, Text("", {.name = "Body"}, true)},
        {cExpirationID, Number(10, {.max = 60, .step = 5}, {.name = "Expiration (Days)"})},
        {cSourceSinkID, Text("", {.name = "Source Sink Name"})},
        {cContentsID, Collection(contents, {.name = "Contents"})},
    };
    if (asksForRecipients) mail.Set(cRecipientQZIDsID, Upload({.name = "Recipient QZIDs"}));
    return Action(mail);
}

// Returns "5:00" for five hours, and "1.6:00" for a day and six hours.
static std::string TextOfHours(int32_t hours) {
    return hours < 24 ? Format("{0}:00", hours) : Format("{0}.{1}:00", hours / 24, hours % 24);
}

// For boosts, `amount` is a number of hours. All other attachments are resources.
static JsonObject AttachmentOf(const std::string& id, int32_t amount) {
    static constexpr std::pair<std::string_view, int32_t> cBoosts[] = {
        {cAuthDaubID, IDs::GlobalPowerups::AutoDaub},
        {cAuthHintID, IDs::GlobalPowerups::DaubHints},
        {cEventBoostID, IDs::GlobalPowerups::EventBoost},
    };
    for (const auto& [boost, proto] : cBoosts)
        if (id == boost) return {{"proto", proto}, {"type", "global_powerup"}, {"time", TextOfHours(amount)}};
    return {{"type", "resource"}, {"proto", IDs::Resources::FromName(id)}, {"amount", std::to_string(amount)}};
}

static JsonArray AttachmentsOf(const JsonValue& contents) {
    JsonArray attachments;
    if (const auto* amounts = contents.TryAs<JsonObject>())
        for (const auto& [id, value] : *amounts)
            if (const int32_t amount = AdminForm::NumberOrZero(id, value); amount > 0)
                attachments.Add(AttachmentOf(id, amount));
    return attachments;
}

static HashSet<int64_t> RecipientsOf(const JsonValue& list, std::optional<int64_t> player) {
    HashSet<int64_t> recipients;
    if (const auto* ids = list.TryAs<std::string>())
        for (std::string_view piece : Split(*ids, ',')) {
            const std::optional<int64_t> id = TryParse<int64_t>(Trim(piece));
            if (!id)
                throw FormatException(Format("'{0}' isn't a player's id. Separate the ids with commas: 42, 43",
                                             CutToUtf16Units(Trim(piece), 40)));
            recipients.Add(*id);
        }
    if (player) recipients.Add(*player);
    return recipients;
}

JsonArray MailsOf(const JsonValue& submittedPage, std::optional<int64_t> player) {
    const auto* mail = submittedPage["Send Mail"].TryAs<JsonObject>();
    if (!mail) return {};
    const auto require = [&](std::string_view id) {
        const JsonValue* value = mail->Find(id);
        if (!value) throw ArgumentException(Format("The mail has no '{0}'", id));
        return *value;
    };
    const JsonObject message{{"title", require(cSubjectID)},
                             {"body", require(cBodyID)},
                             {"attached_loot", AttachmentsOf((*mail)[cContentsID])},
                             {"source_sink_01", "admin_mail"},
                             {"source_sink_name", require(cSourceSinkID)}};
    constexpr int64_t cMillisecondsPerDay = 86'400'000, cMaxDays = 3650;
    const int64_t days = AdminForm::NumberOrZero(cExpirationID, (*mail)[cExpirationID]);
    if (days < 0 || days > cMaxDays)
        throw ArgumentException(
            Format("'{0}' is the number of days that the letter lasts, and can't be {1}.", cExpirationID, days));

    const HashSet<int64_t> recipients = RecipientsOf((*mail)[cRecipientQZIDsID], player);
    if (recipients.IsEmpty())
        throw ArgumentException("The mail has no recipients. Upload a list of the players' ids, such as: 42, 43");
    JsonArray mails;
    for (const int64_t recipient : recipients)
        mails.Add(JsonObject{{"box_id", Format("mail:{0}", recipient)},
                             {"msg", message},
                             {"ttl", days * cMillisecondsPerDay},
                             {"max_box_size", nullptr},
                             {"full_strategy", nullptr}});
    return mails;
}

} // namespace Brackwen::Server
