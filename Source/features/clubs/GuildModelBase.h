#pragma once
// The base class of the clubs' pages. Each operation on the player's club is a coroutine:
//
//     Task<> GuildRenameModel::Rename(std::string name) {
//         const Submission submission(*this);
//         if (!co_await Confirm("Change Club Name", "Are you sure?")) co_return;
//         if (!co_await Send(New<RenameGuildCmd>(name), "RenameGuildCmd")) co_return;       // the player was told why
//         ShowMessage("Change Club Name", "The club name has been changed to " + name + ".");
//     }
#include "features/MetaServices.h"
#include "game/clubs/Guild.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class ChatManager;
class ExceptionManager;
class MetaSessionProvider;
class SocialPlayerManager;

// The services that all pages use.
struct ClubSystems : MetaServices {
    explicit ClubSystems(Container& services);
    const Ref<Guild>& Club() const { return Player->Guild(); }
    std::string ClubName() const; // escaped for texts with markup, such as messages
    int64_t PlayerID() const;
    bool IsOnClubsScreen() const;

    Ref<Sim::Proto::ProtoGuild> Rules;
    Ref<MetaSessionProvider> Sessions;
    Ref<ChatManager> Chat;
    Ref<SocialPlayerManager> People;
    Ref<ExceptionManager> Exceptions;

private:
    WeakRef<IDataProvidingService> _data;
};

class GuildModelBase : public NamedModelCollection {
public:
    // `errorMessageTitle` is the title of the message box that explains why the server has refused a request.
    explicit GuildModelBase(const ClubSystems& systems, int32_t errorMessageTitle);
    static void Describe(DescriptionOf<GuildModelBase>& type);
    void OnRemove() override;
    bool IsSubmitting() const noexcept { return _isSubmitting; }

protected:
    // Marks a page as busy. While a Submission exists, further taps on the page's button are ignored.
    class Submission {
    public:
        explicit Submission(GuildModelBase& page) : _page(RefTo(&page)) { _page->_isSubmitting = true; }
        ~Submission() { _page->_isSubmitting = false; }
        Submission(const Submission&) = delete;

    private:
        const Ref<GuildModelBase> _page;
    };

    Task<bool> Confirm(const std::string& title, const std::string& message) const;
    // Returns whether the command succeeded. `hint` is added to reports of unexpected failures.
    Task<bool> Send(Ref<ISimCommand> command, std::string hint) const;
    bool ShowRefusal(std::string_view reason) const; // returns false if there is no message for the reason
    Task<bool> LeaveClub() const;                    // also returns true if the player had already left
    void ShowMessage(const std::string& title, const std::string& message, std::function<void()> onOk = nullptr) const;
    void ShowFarewell(const std::string& club, bool wasPending); // after the player has left; leaves the club's pages
    void Trigger(const char* action) const { _systems.Actions->TryTriggerAction(action); }

    const ClubSystems _systems;
    ActionSubscriber _actions;

private:
    const int32_t _errorMessageTitle;
    bool _isSubmitting = false;
};

// The visibility of a page. The page's template binds to it.
class GuildPageModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<GuildPageModel>& type);
    Own<BoolModel> Visible;
};

} // namespace Brackwen::Client
