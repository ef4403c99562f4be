#pragma once
// Data for the player's own profile (shown in the settings), the profiles of other players, and the friends list.
//
//     panels->ActivatePanel("SettingsDialog", …, {…, {&TypeOf<ProfileDataProvider>(), New<ProfileIntent>()}});
//     actions->TriggerAction("show_social_profile", ActionParams{Ref<ModelBase>(New<LongModel>(playerId))});
#include "core/events/Subscriber.h"
#include "features/MetaDataProvider.h"
#include "features/people/Profiles.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

// The local player's profile page. Sending "Select" with one of the player's badges puts the badge on immediately.
class ProfilePageModelData final : public NamedModelCollection {
public:
    explicit ProfilePageModelData(const MetaServices& services);
    static void Describe(DescriptionOf<ProfilePageModelData>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Ref<ProfileModel> Profile;
    Own<BoolModel> IsVisible{true};
    Own<BoolModel> CanChangeName; // true until the player has chosen a name

private:
    void WearBadge(const PortraitOptionModel& badge) const;

    const MetaServices _services;
    Subscriber _subscriber;
};

class ProfileDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<ProfileDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a ProfileIntent

    Ref<ProfilePageModelData> ProfilePage;
};

// The profile page of any player. "show_all_badges", "show_badge_details" with a badge, "close_all_badges" and
// "hide_details" open and close the page's details. "show_club_info" opens the player's club.
class SocialProfilePageModelData final : public NamedModelCollection {
public:
    SocialProfilePageModelData(const MetaServices& services, Container& container);
    static void Describe(DescriptionOf<SocialProfilePageModelData>& type);
    void OnAdd() override;
    void OnRemove() override;

    Task<> FetchProfile(int64_t playerId); // the page stays empty until the server responds

    Ref<SocialProfileModel> Profile;
    Ref<PortraitItemDetailsModel> BadgeDetails;
    Own<BoolModel> ShowAllBadges, ShowBadgeDetails;

private:
    Task<> ShowClub() const;

    const MetaServices _services;
    const WeakRef<Container> _container;
    ActionSubscriber _actions;
};

class SocialProfileDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<SocialProfileDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a SocialProfileIntent

    Ref<SocialProfilePageModelData> ProfilePage;
};

class FriendsListModel final : public NamedModelCollection {
public:
    class FriendModel final : public NamedModelCollection {
    public:
        explicit FriendModel(std::string name) : Name(std::move(name)) {}
        static void Describe(DescriptionOf<FriendModel>& type);

        Own<StringModel> Name;
        Own<BoolModel> CanInviteToClub{true};
    };

    static void Describe(DescriptionOf<FriendsListModel>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams&) override {
        return actionName == "Select"; // tapping a friend does nothing
    }

    Own<ArrayModel> _friends; // FriendModels
};

class FriendsListDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<FriendsListDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;

    Own<FriendsListModel> Friends;
};

} // namespace Brackwen::Client
