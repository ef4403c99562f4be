#pragma once
// The states of the store: its views, the reasons for closing, and the content of its error dialogs.
//
//     const AwardsViewState state = ReadViewState("Details:1234");
//     const AwardsDialog dialog = DialogFor(answer.Get());
#include "core/localization/Translated.h"
#include "loyalty/network/Records.h"

namespace Orvenna {

enum class AwardsView : int32_t {
    None,
    Login,
    Info,
    Home,
    Explore,
    Partner,
    Collection,
    Category,
    Price,
    Saved,
    Awards,
    Wallet,
    History,
    Destination,
    Details,
    WalletDetails,
    Purchase,
    Celebrate
};
void Describe(DescriptionOf<AwardsView>& type);

// Finds a view by name or number. `ignoresCase` applies to the name.
std::optional<AwardsView> FindView(std::string_view name, bool ignoresCase);

enum class AwardsStoreCloseReason : int32_t {
    None,   // the store is open
    Closed, // closed by the player
    NetworkError,
    AuthenticationRequired // a player without an account tried to buy an award
};
void Describe(DescriptionOf<AwardsStoreCloseReason>& type);

struct AwardsViewState {
    AwardsView View = AwardsView::None;
    std::string ID; // id of the section, offer or transaction that the view shows
    AwardsStoreCloseReason CloseReason = AwardsStoreCloseReason::None;

    std::string Name() const;
    std::string Title() const; // text of the back button that returns to this view
};

// Parses "Details:1234" or {"AwardsView": 14, "ID": "1234"}. Returns AwardsView::None for anything else.
AwardsViewState ReadViewState(std::string_view context);

struct AwardsDialog {
    std::string Title, Body;
    std::string Action = Translated("Okay");
};

// Returns the content of an error dialog. `answer` is null if the service didn't respond.
AwardsDialog DialogFor(const ResponseModel* answer);

} // namespace Orvenna
