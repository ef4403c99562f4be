#pragma once
// Lists whose rows are copies of a template, or exist from the beginning.
//
//     {"type": "Column", "_spacing": 8}, {"type": "ArrayTemplateBinder", "DataKey": "Rows", "_template": "UI/Row"}
//
//     { "name": "Row", "components": [{"type": "RelativeBindingContainer"}],                       // UI/Row
//       "children": [{"name": "Title", "components": [{"type": "Label"}, {"type": "LabelBinder", "DataKey": ".Title"}]}] }
//
// Rows that are no longer needed are deactivated until the list grows again.
#include "screens/binding/lists/RelativeListBinder.h"
#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

class TemplateListBinder : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<TemplateListBinder>& type);

    Handle<SceneObject> _parentTransform; // the parent of the copies; default: the binder's object
    int32_t _maxElements = -1;            // below 0: all

    int32_t DataCount() const; // how many elements are shown

protected:
    void Populate() override;
    virtual Ref<SceneObject> TemplateOf(int32_t element) const = 0; // null: the element gets no object
    virtual SceneObject& ParentOfCopies() const { return _parentTransform ? *_parentTransform : Owner(); }

    std::vector<Handle<SceneObject>> _instances; // the elements' objects in order, then the inactive ones
    int32_t _activeInstances = 0;
};

// Creates all objects from one template.
class ArrayTemplateBinder : public TemplateListBinder {
public:
    static void Describe(DescriptionOf<ArrayTemplateBinder>& type);
    Ref<SceneObject> _template;

    void SetInstancesBindingPermissions(bool isPermitted) const;

protected:
    void Populate() override;
    Ref<SceneObject> TemplateOf(int32_t) const override { return _template; }
};

// Creates each object from the template that its element names. Such an element is a TemplateModel or an
// ICellViewTemplateNameProvider.
class ArrayTemplateAssetBinder final : public TemplateListBinder {
public:
    static void Describe(DescriptionOf<ArrayTemplateAssetBinder>& type);
    Ref<SceneObject> _fallbackTemplate;      // for elements that name none
    bool _destroyTemplatesOnRefresh = false; // otherwise objects are reused for other elements

protected:
    void Clear() override;
    Ref<SceneObject> TemplateOf(int32_t element) const override;

private:
    Ref<IAssetLoader> _assetLoader;
};

// Creates the pages of the ScrollView on the same object, which should be set to snap.
class ScrollSnapBinder final : public ArrayTemplateBinder {
public:
    static void Describe(DescriptionOf<ScrollSnapBinder>& type);

protected:
    SceneObject& ParentOfCopies() const override; // by default the view's content
};

class ScrollSnapJumpToIndexBinder final : public SmartBinder<IntModel> {
public:
    static void Describe(DescriptionOf<ScrollSnapJumpToIndexBinder>& type);

protected:
    void Apply() override;
};

// Uses objects that exist already: the first one shows the first element, and so on.
class ArrayAssociationBinder final : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<ArrayAssociationBinder>& type);
    std::vector<Handle<SceneObject>> _members;
    bool _forceActive = false; // also shows objects that have no element

protected:
    void Populate() override;
};

// An element of a list that is told the position of its milestone.
class IMilestoneCell {
public:
    virtual ~IMilestoneCell() = default;
    virtual void OnSetMilestonePositions(const Vector2<float>& position) = 0;
};
class MilestoneGraphCellsRelativeListBinder final : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<MilestoneGraphCellsRelativeListBinder>& type);
    std::vector<Handle<SceneObject>> milestonePositions; // at least one for each element

protected:
    void Populate() override;
};

// Shows objects while there are enough elements.
class ArrayLengthVisibilityBinder final : public SmartBinder<ArrayModel> {
public:
    struct LengthTarget {
        static void Describe(DescriptionOf<LengthTarget>& type);
        int32_t ArrayLength = 0;
        Handle<SceneObject> Target; // default: the binder's object
        bool Inverse = false;
    };
    static void Describe(DescriptionOf<ArrayLengthVisibilityBinder>& type);
    std::vector<LengthTarget> LengthTargets;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
