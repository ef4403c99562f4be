#include "features/mail/MailDataProvider.h"

#include "features/ModelParam.h"
#include "features/people/ProfileDataProviders.h"
#include "game/EventDomains.h"
#include "game/mail/MailCommands.h"
#include "game/mail/MailEvents.h"
#include "game/mail/Mailbox.h"
#include "runtime/tasks/Combine.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/frame/TaskExtensions.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

QZ_SCREEN_DATA(MailTabModel, NamedModelCollection, Index, TabName, IsActive, HasNewMessages)
QZ_SCREEN_DATA(MailboxDataModel, NamedModelCollection, _isLoadingMail, _isLoadingDetails, _messages, _tabs, _currentTab,
               _tabTitle, _showConnectOffer)

MailboxDataModel::MailboxDataModel(const MetaServices& services, Container& container)
    : _showConnectOffer(!services.Player->HasClaimedFacebookReward), _container(RefTo(&container)), _services(services),
      _mailClient(container.Resolve<IMailClient>()), _assetLoader(container.Resolve<IAssetLoader>()) {
    _tabs->Add(New<MailTabModel>(0, Translated("News")));
    _tabs->Add(New<MailTabModel>(1, Translated("Friends")));
    SetTab(0);
}

// Updates the lobby's number of unread letters. Otherwise, it would only change with the next request to the server.
static Task<> UpdateUnreadCount(MetaServices services) {
    const std::vector<Ref<Message>> letters = services.Player->Mailbox().Messages();
    const auto isUnread = [](const Ref<Message>& letter) { return !letter->HasBeenRead(); };
    const auto unread = static_cast<int32_t>(std::ranges::count_if(letters, isUnread));
    co_await services.Commands->CheckAndDispatchAsync(New<UpdateUnreadMailCountCmd>(unread));
    services.Actions->TryTriggerAction("update_mailbox");
}

void MailboxDataModel::OnAdd() {
    NamedModelCollection::OnAdd();
    ListenForActions();
    _subscriber.SubscribeGlobal(Presentation(), [this](const MailDeletedEvent& deleted) {
        for (int32_t i = _messages->Count() - 1; i >= 0; --i)
            if (_messages->At<MailMessageModel>(i)->Message->ID() == deleted.MsgID) _messages->RemoveAt(i);
        DeferredClient::ForgetTask(UpdateUnreadCount(_services)); // an unread letter may have been deleted
    });
    _subscriber.SubscribeGlobal(Presentation(), [this](const UnreadMailEvent& unread) {
        if (unread.NewUnreadMessages) DeferredClient::ForgetTask(Fetch());
    });
    DeferredClient::ForgetTask(Fetch());
}

void MailboxDataModel::OnRemove() {
    if (!_isLoadingMail->Value()) DeferredClient::ForgetTask(UpdateUnreadCount(_services));
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

Task<> MailboxDataModel::Fetch() {
    const Task<> listed = ListLetters();
    co_await listed.End();
    _isLoadingMail->Set(false);
    if (listed.HasFailed())
        _container.Lock()->Resolve<ExceptionManager>()->HandleException(listed.Failure(), ExceptionPresentation::Minor);
}

// Some letters may already be listed, and others may be deleted while their templates are loading. If the server
// doesn't answer, letters that were received earlier are still listed.
Task<> MailboxDataModel::ListLetters() {
    const Task<std::vector<Ref<Message>>> fetched = _mailClient->GetMailAsync();
    co_await fetched.End();
    std::vector<Ref<Message>> letters = _services.Player->Mailbox().Messages();
    std::erase_if(letters, [this](const Ref<Message>& letter) { return !ShouldDisplay(*letter); });
    co_await FetchTemplates(letters);
    const std::vector<Ref<Message>> kept = _services.Player->Mailbox().Messages();
    for (const Ref<Message>& letter : letters)
        if (std::ranges::count(kept, letter)) InsertLetter(letter);
    fetched.ThrowUnlessSucceeded();
}

void MailboxDataModel::InsertLetter(const Ref<Message>& letter) {
    int32_t position = 0; // the newest letters come first
    for (; position < _messages->Count(); ++position) {
        const Ref<Message>& other = _messages->At<MailMessageModel>(position)->Message;
        if (other == letter) return;
        if (other->SendTime() < letter->SendTime()) break;
    }
    _messages->Insert(position, New<MailMessageModel>(letter, _services));
}

// Waits for the templates of all letters, so that the whole list appears at the same time.
Task<> MailboxDataModel::FetchTemplates(std::vector<Ref<Message>> letters) const {
    HashSet<std::string> paths;
    std::vector<Task<>> loads;
    for (const Ref<Message>& letter : letters) {
        const std::string path = MailMessageModel::BriefTemplateOf(*letter);
        if (!paths.Add(path)) continue;
        const TaskCompletionSource<> loaded;
        _assetLoader->Load(TypeOf<Engine::SceneObject>(), path, RefTo<Object>(const_cast<MailboxDataModel*>(this)),
                           [loaded](const Ref<Object>&) { loaded.TrySetResult(); });
        loads.push_back(loaded.GetTask());
    }
    co_await WhenAll(loads);
}

bool MailboxDataModel::ShouldDisplay(const Message& letter) const {
    return letter.Content()->IsValid() && letter.Expiration() > _services.Time->CoordinatedNow();
}

void MailboxDataModel::Update() {
    for (int32_t i = _messages->Count() - 1; i >= 0; --i)
        if (!ShouldDisplay(*_messages->At<MailMessageModel>(i)->Message)) _messages->RemoveAt(i);
}

void MailboxDataModel::SetTab(int32_t index) {
    _currentTab->Set(index >= 0 && index < _tabs->Count() ? index : -1);
    _tabTitle->Set("");
    for (const Ref<ModelBase>& each : *_tabs) {
        const auto tab = each.Cast<MailTabModel>();
        tab->IsActive->Set(tab->Index->Value() == _currentTab->Value());
        if (tab->IsActive->Value()) _tabTitle->Set(tab->TabName->Value());
    }
}

bool MailboxDataModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "show_tab") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    if (const auto index = ModelParam<IntModel>(Value(params))) SetTab(index->Value());
    return true;
}

QZ_SCREEN_DATA(MailDataProvider, MetaDataProvider, Mailbox)

std::vector<TypeAndIntent> MailDataProvider::WithFriends() {
    return {{&TypeOf<MailDataProvider>(), nullptr}, {&TypeOf<FriendsListDataProvider>(), nullptr}};
}

void MailDataProvider::Initialize(const Ref<IIntent>&) {
    Mailbox = New<MailboxDataModel>(Services(), *_container.Lock());
}

QZ_SCREEN_DATA(MailDetailsDataProvider, MetaDataProvider, _mailDetails)

void MailDetailsDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto details = intent.As<MailDetailsIntent>();
    if (!details) return;
    _mailDetails = New<MailMessageModel>(details->Message, Services());
    _subscriber.SubscribeGlobal(Presentation(), [this](const MailDeletedEvent& deleted) {
        if (deleted.MsgID == _mailDetails->Message->ID()) Services().Actions->TryTriggerAction("close_mail_item");
    });
}

void MailDetailsDataProvider::OnRemove() {
    _subscriber.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
