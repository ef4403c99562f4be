#pragma once
// The player's mailbox, and the dialog for a single letter.
//
//     panels->ActivatePanel("MailboxPanel", UILayerId::LocalPopupLayer2, MailDataProvider::WithFriends());
//
// The letters are "Mailbox._messages", the newest first; each names the template of its row. The buttons of a letter
// trigger these actions, with the letter as the parameter:
//
//     Select                              opens it
//     Collect, Remove                     both give the player what is in it, and delete it
//     league_event_show_results           the same with what the club has won in an event
//     league_event_season_show_results    the same for a season
//
// Actions on the same letter are done one after another. A letter whose presents can't be claimed stays where it is.
#include "features/MetaDataProvider.h"
#include "features/mail/MailMessageModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/mail/IMailClient.h"

namespace Brackwen::Client {

class MailTabModel final : public NamedModelCollection {
public:
    MailTabModel(int32_t index, std::string name) : Index(index), TabName(std::move(name)) {}
    static void Describe(DescriptionOf<MailTabModel>& type);

    Own<IntModel> Index;
    Own<StringModel> TabName;
    Own<BoolModel> IsActive, HasNewMessages;
};

class MailboxDataModel final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    using Letter = Ref<MailMessageModel>;

    MailboxDataModel(const MetaServices& services, Container& container);
    static void Describe(DescriptionOf<MailboxDataModel>& type);
    void OnAdd() override;
    void OnRemove() override;
    void Update() override; // removes letters that have expired

    void SetTab(int32_t index); // an index without a tab selects none
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "show_tab"

    Own<BoolModel> _isLoadingMail{true}, _isLoadingDetails;
    Own<ArrayModel> _messages; // MailMessageModels
    Own<ArrayModel> _tabs;     // MailTabModels
    Own<IntModel> _currentTab{-1};
    Own<StringModel> _tabTitle;
    Own<BoolModel> _showConnectOffer; // there is a reward for signing in with a social network

private:
    using Step = Task<> (MailboxDataModel::*)(Letter);

    Task<> Fetch();
    Task<> ListLetters();
    void List(const Ref<Message>& letter); // inserts it by date, unless it is listed already
    Task<> FetchTemplates(std::vector<Ref<Message>> letters) const;
    bool ShouldDisplay(const Message& letter) const;

    // MailActions.cpp
    void ListenForActions();
    void Do(const Letter& letter, Step step);
    Task<> InTurn(Task<> before, Letter letter, Step step);
    void Select(const Letter& letter);
    Task<> MarkRead(Letter letter);
    Task<> Collect(Letter letter) { return ClaimAndDelete(letter, true); }
    Task<> Remove(Letter letter) { return ClaimAndDelete(letter, false); }
    Task<> ClaimAndDelete(Letter letter, bool isCollected);
    Task<> GrantLeagueRewards(Letter letter);
    void CountUpHUD() const;

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<IMailClient> _mailClient;
    const Ref<IAssetLoader> _assetLoader;
    Dictionary<int32_t, Task<>> _turns; // by letter: the last action that is queued for it
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

class MailDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<MailDataProvider>& type);
    static std::vector<TypeAndIntent> WithFriends(); // the providers for the mailbox, including its tab of friends
    void Initialize(const Ref<IIntent>&) override;

    Ref<MailboxDataModel> Mailbox;
};

struct MailDetailsIntent final : IntentRecord {
    Ref<Sim::Mail::Message> Message;
};

// The data of the dialog for a single letter. If the letter is deleted, the action "close_mail_item" closes the dialog.
class MailDetailsDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<MailDetailsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a MailDetailsIntent
    void OnRemove() override;

    Ref<MailMessageModel> _mailDetails;

private:
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
