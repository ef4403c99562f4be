#include "loyalty/store/ViewState.h"

#include "core/config/Json.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

#include <regex>

namespace Orvenna {

QZ_ENUMERATION(AwardsView, None, Login, Info, Home, Explore, Partner, Collection, Category, Price, Saved, Awards,
               Wallet, History, Destination, Details, WalletDetails, Purchase, Celebrate)
QZ_ENUMERATION(AwardsStoreCloseReason, None, Closed, NetworkError, AuthenticationRequired)

std::optional<AwardsView> FindView(std::string_view name, bool ignoresCase) {
    for (const Enumerator& view : TypeOf<AwardsView>().Enumerators())
        if (view.name == name || (ignoresCase && EqualsIgnoringCase(view.name, name)) ||
            std::to_string(view.value) == name)
            return static_cast<AwardsView>(view.value);
    return std::nullopt;
}

std::string AwardsViewState::Name() const { return Format("{0}", View); }

std::string AwardsViewState::Title() const {
    static constexpr std::pair<AwardsView, const char*> cTitles[] = {
        {AwardsView::Info, Translatable("Info")},
        {AwardsView::Home, Translatable("Home")},
        {AwardsView::Explore, Translatable("Explore")},
        {AwardsView::Partner, Translatable("Partner")},
        {AwardsView::Collection, Translatable("Collection")},
        {AwardsView::Category, Translatable("Category")},
        {AwardsView::Price, Translatable("Price")},
        {AwardsView::Awards, Translatable("Awards")},
        {AwardsView::Wallet, Translatable("Wallet")},
        {AwardsView::History, Translatable("History")},
        {AwardsView::Destination, Translatable("Destination")},
        {AwardsView::Details, Translatable("Details")},
        {AwardsView::WalletDetails, Translatable("Details")}};
    const auto known = std::ranges::find(cTitles, View, &std::pair<AwardsView, const char*>::first);
    return known == std::end(cTitles) ? Translated("Back") : Translated(known->second);
}

static std::string WithoutBlanks(std::string_view text) {
    std::string kept;
    for (const char character : text)
        if (!IsBlank(std::string_view(&character, 1))) kept += character;
    return kept;
}

AwardsViewState ReadViewState(std::string_view context) {
    try {
        const JsonValue json = JsonValue::Parse(context);
        if (json.Is<JsonObject>())
            return {static_cast<AwardsView>(Json::GetValue<int32_t>(json, "AwardsView")),
                    Json::GetValue<std::string>(json, "ID")};
    } catch (const FormatException&) { // not JSON, so `context` is parsed as a name
    }
    const std::vector<std::string_view> pieces = Split(context, ':');
    const std::string name = WithoutBlanks(pieces[0]);
    const std::string id(pieces.size() > 1 ? pieces[1] : "");
    if (name.empty()) {
        QzLogger::LogError("Loyalty", "Invalid Rewards View State.");
        return {};
    }
    if (const std::optional<AwardsView> view = FindView(name, false)) return {*view, id};
    QzLogger::LogError("Loyalty", "Failed to parse Enum. {0} - {1}", name, id);
    return {};
}

namespace {

struct KnownError {
    std::string_view code, title, body;
};
constexpr std::string_view cLimit = Translatable("Your purchase limit for this reward has been reached.");
constexpr KnownError cKnownErrors[] = {
    {"9300", Translatable("Limit Reached"), cLimit},
    {"9500", Translatable("Limit Reached"), cLimit},
    {"9600", Translatable("Limit Reached"), cLimit},
    {"9400", Translatable("Sold Out"), Translatable("This reward is sold out!  Try back later.")},
    {"9550", Translatable("Email Already in Use"),
     Translatable("That email is already in use on another account.  Please try another email or contact customer "
                  "support.")},
};

AwardsDialog DialogForMessage(const std::string& message) {
    const std::string title = Translated("Rewards Error");
    if (message.empty())
        return {title,
                Translated("We can't connect with our servers right now.  Please check your internet connection, "
                           "and try again.")};
    static const std::regex sErrorId(R"(SPErrorTypeID\s{0,5}=\s{0,5}([0-9]{1,20}))");
    std::smatch match;
    if (!std::regex_search(message, match, sErrorId)) return {title, message};
    for (const KnownError& known : cKnownErrors)
        if (match[1].str() == known.code) return {Translated(known.title), Translated(known.body)};
    return {title,
            Translated("Sorry, something went wrong.  Please try again later. \n<size=50%>Error Code: {0}</size>",
                       match[1].str())};
}

} // namespace

AwardsDialog DialogFor(const ResponseModel* answer) {
    AwardsDialog dialog = DialogForMessage(answer ? answer->Message : "");
    if (answer && !answer->DisplayTitle.empty()) dialog.Title = answer->DisplayTitle;
    if (answer && !answer->DisplayMessage.empty()) dialog.Body = answer->DisplayMessage;
    return dialog;
}

} // namespace Orvenna
