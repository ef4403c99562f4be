#include "features/news/MOTDDataProvider.h"

#include "features/lobby/LobbyServices.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(MOTDMessageModel, NamedModelCollection, Index, IsNew, Title, StringFields, ImageFields, ColorFields)

MOTDMessageModel::MOTDMessageModel(int32_t index, Announcement message, bool isNew, const std::string& viewTemplate)
    : Proto(std::move(message)), Index(index), IsNew(isNew), _template("/UI/" + viewTemplate) {
    for (const auto& [key, color] : Proto->ColorFields) ColorFields->Add(key, New<ColorModel>(color));
    for (const auto& [key, image] : Proto->ImageFields) ImageFields->Add(key, New<SpriteModel>(image));
    for (const auto& [key, text] : Proto->TextFields) StringFields->Add(key, New<StringModel>(TextOf(text)));
    if (const auto title = StringFields->TryGetValue("title")) Title->Set(title->Value());
}

void MOTDDataProvider::Describe(DescriptionOf<MOTDDataProvider>& type) {
    using Self = MOTDDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, LineItems, FilteredLineItems, Messages, CarouselMessages, MiniMessages, DetailsMessage,
            ShowMessageDetails, HasMiniMOTDs, MessageTitle, DialogSuppressionToggle)
}

// Lists all messages that are currently valid, including those that the player has already seen often enough.
void MOTDDataProvider::Initialize(const Ref<IIntent>&) {
    for (ArrayModel* list : {MiniMessages.Get(), LineItems.Get(), Messages.Get(), CarouselMessages.Get()})
        list->Clear();
    ShowMessageDetails->Set(false);
    const MOTDManager& manager = *Services().Player->MOTDManager();
    DialogSuppressionToggle->Set(manager.IsSuppressed());
    HasMiniMOTDs->Set(!manager.MiniMessages().empty());
    const DateTime now = Services().Time->CoordinatedNow();
    const bool isOffline = IsOffline(*_container.Lock());
    const auto config = Services().Content<ProtoMOTD>(HardCodedProtoIDs::MOTD);
    for (int32_t index = 0; const ProtoRef<ProtoMOTDMessage>& message : config->Messages) {
        const Ref<ProtoMOTDMessage> proto = message.Proto();
        const int32_t contentIndex = index++;
        if (!proto || now < proto->StartDate || now >= proto->EndDate) continue;
        if (isOffline && proto->FilterKey == "clubs") { // marked as seen, otherwise it would keep opening the dialog
            Services().Commands->Dispatch(New<MOTDMessageSeenCmd>(message));
            continue;
        }
        const auto add = [&](ArrayModel& list, const std::string& viewTemplate) {
            list.Add(New<MOTDMessageModel>(contentIndex, proto, manager.IsNewMessage(message), viewTemplate));
        };
        if (proto->IsMiniBanner) {
            add(*MiniMessages, proto->MiniMOTDViewTemplate);
            continue;
        }
        add(*Messages, proto->MessageViewTemplate);
        add(*CarouselMessages, proto->CarouselMessageViewTemplate);
        add(*LineItems, proto->LineItemMessageViewTemplate);
    }
    ApplyLineItemFilter("");
}

void MOTDDataProvider::ApplyLineItemFilter(const std::string& key) {
    ArrayModel::Elements wanted;
    for (const Ref<ModelBase>& each : *LineItems)
        if (key.empty() || each.Cast<MOTDMessageModel>()->Proto->FilterKey == key) wanted.push_back(each);
    FilteredLineItems->ClearWithoutDisposing();
    FilteredLineItems->AddRange(wanted);
}

static Ref<MOTDMessageModel> Find(const ArrayModel& list, int32_t index) {
    for (const Ref<ModelBase>& each : list)
        if (const auto message = each.Cast<MOTDMessageModel>(); message->Index->Value() == index) return message;
    return nullptr;
}

Ref<MOTDMessageModel> MOTDDataProvider::ShowMessage(int32_t index) {
    const Ref<MOTDMessageModel> message = Find(*Messages, index);
    if (!message) return nullptr;
    const auto assets = _container.Lock()->Resolve<IAssetLoader>();
    assets->CancelCallbacks(RefTo(this)); // of the previously requested message
    assets->Load(TypeOf<SceneObject>(), message->GetTemplateName(), RefTo(this),
                 [this, message](const Ref<Object>& page) {
                     if (page) ShowDetails(message);
                 });
    for (const ArrayModel* list : {Messages.Get(), LineItems.Get(), CarouselMessages.Get()})
        Find(*list, index)->IsNew->Set(false);
    return message;
}

void MOTDDataProvider::ShowDetails(const Ref<MOTDMessageModel>& message) {
    const Ref<LocalizedString>* category = message->Proto->TextFields.Find("category");
    MessageTitle->Set(category ? TextOf(*category) : "");
    DetailsMessage->ClearWithoutDisposing();
    DetailsMessage->Add(message);
    ShowMessageDetails->Set(true);
}

void MOTDDataProvider::GoToBannerLink(int32_t index) const {
    const Ref<Container> services = _container.Lock();
    const Ref<MOTDMessageModel> banner = Find(*MiniMessages, index);
    if (banner && services->Has<IDeepLinks>())
        services->Resolve<IDeepLinks>()->OpenLink(banner->Proto->DeepLinkURI, {});
}

} // namespace Brackwen::Client
