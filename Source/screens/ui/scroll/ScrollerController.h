#pragma once
// Fills a Kestrune with the elements of a list model. It is on the same object as the Kestrune, and gets the model from
// a KestruneBinder.
//
//     {"type": "Kestrune"}, {"type": "ScrollerController", "Template": "UI/Song"},
//     {"type": "KestruneBinder", "DataKey": "Songs"}
//
// The template needs a KestruneCellView, and a RelativeBindingContainer so that its binders show the cell's element.
#include "engine/ui/Label.h"
#include "screens/binding/RelativeBindingContainer.h"
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class ScrollerController : public Component, public IKestruneDelegate {
public:
    static void Describe(DescriptionOf<ScrollerController>& type);

    Ref<SceneObject> Template;
    std::vector<Ref<SceneObject>> CellViewTemplates; // for derived classes that choose between templates
    Handle<Kestrune> Scroller;
    Ref<ArrayModel> DataArray;
    DataKeyRoot DataKey; // the key of DataArray
    float cellViewSize = 0;

    void Created() override;
    int32_t GetNumberOfCells(Kestrune&) override { return DataArray ? DataArray->Count() : 0; }
    float GetCellViewSize(Kestrune&, int32_t) override { return cellViewSize; }
    KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) override;

protected:
    virtual const Ref<SceneObject>& ChooseTemplate(int32_t) { return Template; } // receives the data index
    template<class T = ModelBase> Ref<T> ItemAt(int32_t dataIndex) const {       // null if there is no T at this index
        return dataIndex >= 0 && DataArray && dataIndex < DataArray->Count() ? DataArray->At(dataIndex).As<T>()
                                                                             : nullptr;
    }
};

// Lets each element choose one of the CellViewTemplates by name (ICellViewTemplateNameProvider). If `TemplateName` is
// the key of another model in the element, that model chooses instead. Elements that don't choose get the default
// template.
class TemplateScrollerController : public ScrollerController {
public:
    static void Describe(DescriptionOf<TemplateScrollerController>& type);
    std::string TemplateName;

protected:
    const Ref<SceneObject>& ChooseTemplate(int32_t dataIndex) override;
};

// Makes a step of an offer slightly smaller once the player has taken it ("IsItemDisabled").
class RollingOfferScrollerController final : public ScrollerController {
public:
    static void Describe(DescriptionOf<RollingOfferScrollerController>& type);
    float _disabledHeightRatio = 0.9f;

    void Update() override; // steps can be taken while they are visible
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;

private:
    bool IsTaken(int32_t dataIndex) const;

    int32_t _takenSteps = 0;
};

// A message in the chat of a room or a club.
class IChatMessage {
public:
    virtual ~IChatMessage() = default;
    virtual std::string GetMessageText() const = 0;
};

// Refers to the parts of a chat message's template that grow with the text.
class ChatItem final : public Component {
public:
    static void Describe(DescriptionOf<ChatItem>& type);
    Handle<SceneObject> VerticalLayout;
    Handle<Label> MessageText;
};

// Adjusts the height of each chat message to its text. Messages whose template has no ChatItem keep the template's
// height.
class ChatScrollerController final : public TemplateScrollerController {
public:
    static void Describe(DescriptionOf<ChatScrollerController>& type);

    int32_t GetNumberOfCells(Kestrune& scroller) override;
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;
    KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) override;

private:
    float MeasureHeight(const SceneObject& cellTemplate, const Ref<IChatMessage>& message);

    struct Line {
        WeakRef<ModelBase> item;
        float height = 0;
    };
    std::vector<Line> _lines;                             // by data index; cached because measuring a long chat is slow
    float _width = 0;                                     // the width for which `_lines` are measured
    Dictionary<std::string, Handle<ChatItem>> _measuring; // off-screen copies of the templates, by cellIdentifier
};

} // namespace Brackwen::Client
