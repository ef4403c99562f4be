#pragma once
// The screen data of the day's announcements: each as a list item, a carousel page and a full page. There are also
// small banners with links.
//
//     panels->Open<MOTDDataProvider>(New<MOTDIntent>());
//
//     {"type": "ArrayTemplateAssetBinder", "DataKey": "FilteredLineItems"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "Select", "ActionParams": [".Index"]}
#include "features/MetaDataProvider.h"
#include "game/messages/MOTDManager.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class MOTDMessageModel final : public NamedModelCollection, public ICellViewTemplateNameProvider {
public:
    using Announcement = Ref<ProtoMOTDMessage>;

    // `index` is the message's index in the content. Buttons use it to identify the message. `viewTemplate` depends on
    // the list that shows the message.
    MOTDMessageModel(int32_t index, Announcement message, bool isNew, const std::string& viewTemplate);
    static void Describe(DescriptionOf<MOTDMessageModel>& type);
    std::string GetTemplateName() const override { return _template; }

    const Announcement Proto;

    Own<IntModel> Index;
    Own<BoolModel> IsNew; // true if the player hasn't seen the message yet
    Own<StringModel> Title;
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;

private:
    const std::string _template;
};

class MOTDDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"MOTDDialog", UILayerId::LocalPopupLayer2};
    static void Describe(DescriptionOf<MOTDDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;

    void ApplyLineItemFilter(const std::string& key); // an empty key shows all items
    // Marks the message as read, and shows it in full if its template can be loaded. Returns null if there is no such
    // message.
    Ref<MOTDMessageModel> ShowMessage(int32_t index);
    void HideMessage() { ShowMessageDetails->Set(false); }
    void GoToBannerLink(int32_t index) const;

    // MOTDMessageModels, in the order of the content.
    Own<ArrayModel> LineItems, FilteredLineItems, Messages, CarouselMessages, MiniMessages;
    Own<ArrayModel> DetailsMessage; // the message that is shown in full
    Own<BoolModel> ShowMessageDetails, HasMiniMOTDs;
    Own<StringModel> MessageTitle;
    Own<ToggleModel> DialogSuppressionToggle; // on if the player wants fewer announcements

private:
    void ShowDetails(const Ref<MOTDMessageModel>& message);
};

} // namespace Brackwen::Client
