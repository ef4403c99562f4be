#pragma once
// Fills a Kestrune with the elements of a list model. It is on the list's object; a KestruneBinder gives it the model.
//
//     {"type": "Kestrune"}, {"type": "ScrollerController", "Template": "UI/Song"},
//     {"type": "KestruneBinder", "DataKey": "Songs"}
//
// The template has a KestruneCellView, and a RelativeBindingContainer whose binders then show their element.
#include "engine/ui/Label.h"
#include "screens/binding/RelativeBindingContainer.h"
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class ScrollerController : public Component, public IKestruneDelegate {
public:
    static void Describe(DescriptionOf<ScrollerController>& type);

    Ref<SceneObject> Template;
    std::vector<Ref<SceneObject>> CellViewTemplates; // for derived classes that choose: see TemplateScrollerController
    Handle<Kestrune> Scroller;
    Ref<ArrayModel> DataArray;
    DataKeyRoot DataKey; // the key of DataArray
    float cellViewSize = 0;

    void Created() override;
    int32_t GetNumberOfCells(Kestrune&) override { return DataArray ? DataArray->Count() : 0; }
    float GetCellViewSize(Kestrune&, int32_t) override { return cellViewSize; }
    KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) override;

protected:
    virtual const Ref<SceneObject>& ChooseTemplate(int32_t) { return Template; } // by the data index
    template<class T = ModelBase> Ref<T> ItemAt(int32_t dataIndex) const {       // null if there is none of that kind
        return dataIndex >= 0 && DataArray && dataIndex < DataArray->Count() ? DataArray->At(dataIndex).As<T>()
                                                                             : nullptr;
    }
};

// Elements choose one of the CellViewTemplates by its name (ICellViewTemplateNameProvider). If the key `TemplateName`
// leads to another model in the element, this model chooses instead. All others get the usual template.
class TemplateScrollerController : public ScrollerController {
public:
    static void Describe(DescriptionOf<TemplateScrollerController>& type);
    std::string TemplateName;

protected:
    const Ref<SceneObject>& ChooseTemplate(int32_t dataIndex) override;
};

// Makes a step of an offer a little smaller once it has been taken ("IsItemDisabled").
class RollingOfferScrollerController final : public ScrollerController {
public:
    static void Describe(DescriptionOf<RollingOfferScrollerController>& type);
    float _disabledHeightRatio = 0.9f;

    void Update() override; // a step may be taken while it is seen
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;

private:
    bool IsTaken(int32_t dataIndex) const;

    int32_t _takenSteps = 0;
};

// A line of a chat, in a room or in a club.
class IChatMessage {
public:
    virtual ~IChatMessage() = default;
    virtual std::string GetMessageText() const = 0;
};

// For the template of a chat line: the parts that grow with the text.
class ChatItem final : public Component {
public:
    static void Describe(DescriptionOf<ChatItem>& type);
    Handle<SceneObject> VerticalLayout;
    Handle<Label> MessageText;
};

// Makes each line as high as its text needs. A template without a ChatItem keeps its height.
class ChatScrollerController final : public TemplateScrollerController {
public:
    static void Describe(DescriptionOf<ChatScrollerController>& type);

    int32_t GetNumberOfCells(Kestrune& scroller) override;
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;
    KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) override;

private:
    float Measure(const SceneObject& cellTemplate, const Ref<IChatMessage>& message);

    struct Line {
        WeakRef<ModelBase> item;
        float height = 0;
    };
    std::vector<Line> _lines; // by data index; kept, because measuring a long chat takes time
    float _width = 0;         // the width for which they are measured
    Dictionary<std::string, Handle<ChatItem>> _measuring; // copies of the templates, out of sight, by cellIdentifier
};

} // namespace Brackwen::Client
