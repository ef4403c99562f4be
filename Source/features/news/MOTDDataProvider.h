#pragma once
// The announcements of the day, each as a list item, as a page of a carousel and in full; and small banners that lead
// somewhere.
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

    // `index` is the message's index in the content, which buttons use to refer to it. The template depends on the
    // list.
    MOTDMessageModel(int32_t index, Announcement message, bool isNew, const std::string& viewTemplate);
    static void Describe(DescriptionOf<MOTDMessageModel>& type);
    std::string GetTemplateName() const override { return _template; }

    const Announcement Proto;

    Own<IntModel> Index;
    Own<BoolModel> IsNew; // the player hasn't seen it yet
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

    void ApplyLineItemFilter(const std::string& key); // empty: all of them
    // Shows the message in full, if its template can be loaded, and no longer marks it as new. Returns null if there is
    // no such message.
    Ref<MOTDMessageModel> ShowMessage(int32_t index);
    void HideMessage() { ShowMessageDetails->Set(false); }
    void GoToBannerLink(int32_t index) const;

    // MOTDMessageModels, in the order of the content.
    Own<ArrayModel> LineItems, FilteredLineItems, Messages, CarouselMessages, MiniMessages;
    Own<ArrayModel> DetailsMessage; // the one that is shown in full
    Own<BoolModel> ShowMessageDetails, HasMiniMOTDs;
    Own<StringModel> MessageTitle;
    Own<ToggleModel> DialogSuppressionToggle; // the player wants to see them rarely

private:
    void ShowDetails(const Ref<MOTDMessageModel>& message);
};

} // namespace Brackwen::Client
