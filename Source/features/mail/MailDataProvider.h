#pragma once
// The player's mailbox, and the dialog for a single letter.
//
//     panels->ActivatePanel("MailboxPanel", UILayerId::LocalPopupLayer2, MailDataProvider::WithFriends());
//
// "Mailbox._messages" contains the letters, newest first. Each letter specifies the template of its row. A letter's
// buttons trigger these actions, with the letter as the parameter:
//
//     Select                              opens the letter
//     Collect, Remove                     both claim the letter's presents and delete the letter
//     league_event_show_results           claims the rewards of a league event, and deletes the letter
//     league_event_season_show_results    claims the rewards of a league season, and deletes the letter
//
// Actions on the same letter run one after another. If a letter's presents can't be claimed, the letter isn't deleted.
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

    void SetTab(int32_t index); // an invalid index selects no tab
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "show_tab"

    Own<BoolModel> _isLoadingMail{true}, _isLoadingDetails;
    Own<ArrayModel> _messages; // MailMessageModels
    Own<ArrayModel> _tabs;     // MailTabModels
    Own<IntModel> _currentTab{-1};
    Own<StringModel> _tabTitle;
    Own<BoolModel> _showConnectOffer; // true if there is a reward for signing in to a social network

private:
    using LetterAction = Task<> (MailboxDataModel::*)(Letter);

    Task<> Fetch();
    Task<> ListLetters();
    void InsertLetter(const Ref<Message>& letter); // sorted by date; does nothing if the letter is already listed
    Task<> FetchTemplates(std::vector<Ref<Message>> letters) const;
    bool ShouldDisplay(const Message& letter) const;

    // Implemented in MailActions.cpp.
    void ListenForActions();
    void QueueAction(const Letter& letter, LetterAction action);
    Task<> RunAfter(Task<> previous, Letter letter, LetterAction action);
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
    Dictionary<int32_t, Task<>> _lastActions; // the last queued action for each letter's ID
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

class MailDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<MailDataProvider>& type);
    static std::vector<TypeAndIntent> WithFriends(); // the providers for the mailbox and its Friends tab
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
    void Initialize(const Ref<IIntent>& intent) override; // expects a MailDetailsIntent
    void OnRemove() override;

    Ref<MailMessageModel> _mailDetails;

private:
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
