#pragma once
// List binders whose rows are created from templates or already exist in the scene.
//
//     {"type": "Column", "_spacing": 8}, {"type": "ArrayTemplateBinder", "DataKey": "Rows", "_template": "UI/Row"}
//
//     { "name": "Row", "components": [{"type": "RelativeBindingContainer"}],                       // UI/Row
//       "children": [{"name": "Title", "components": [{"type": "Label"}, {"type": "LabelBinder", "DataKey": ".Title"}]}] }
//
// Surplus rows are deactivated and reused when the list grows again.
#include "screens/binding/lists/RelativeListBinder.h"
#include "screens/binding/models/AssetModels.h"

namespace Brackwen::Client {

class TemplateListBinder : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<TemplateListBinder>& type);

    Handle<SceneObject> _parentTransform; // parent of the created objects; default: the binder's object
    int32_t _maxElements = -1;            // maximum number of elements shown; unlimited if negative

    int32_t DataCount() const; // number of elements shown

protected:
    void Populate() override;
    virtual Ref<SceneObject> TemplateOf(int32_t element) const = 0; // if null, no object is created
    virtual SceneObject& ParentOfCopies() const { return _parentTransform ? *_parentTransform : Owner(); }

    std::vector<Handle<SceneObject>> _instances; // the elements' objects in order, followed by inactive objects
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

// Creates each object from the template named by its element, a TemplateModel or ICellViewTemplateNameProvider.
class ArrayTemplateAssetBinder final : public TemplateListBinder {
public:
    static void Describe(DescriptionOf<ArrayTemplateAssetBinder>& type);
    Ref<SceneObject> _fallbackTemplate;      // for elements that don't name a template
    bool _destroyTemplatesOnRefresh = false; // if false, objects are reused for other elements

protected:
    void Clear() override;
    Ref<SceneObject> TemplateOf(int32_t element) const override;

private:
    Ref<IAssetLoader> _assetLoader;
};

// Creates the pages of the ScrollView on the same object. The ScrollView's `_snaps` should be true.
class ScrollSnapBinder final : public ArrayTemplateBinder {
public:
    static void Describe(DescriptionOf<ScrollSnapBinder>& type);

protected:
    SceneObject& ParentOfCopies() const override; // default: the ScrollView's content
};

class ScrollSnapJumpToIndexBinder final : public SmartBinder<IntModel> {
public:
    static void Describe(DescriptionOf<ScrollSnapJumpToIndexBinder>& type);

protected:
    void Apply() override;
};

// Binds existing objects to the elements in order: the first object shows the first element, and so on.
class ArrayAssociationBinder final : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<ArrayAssociationBinder>& type);
    std::vector<Handle<SceneObject>> _members;
    bool _forceActive = false; // whether to activate all members, even those without an element

protected:
    void Populate() override;
};

// Interface for list elements that need to know the position of their milestone.
class IMilestoneCell {
public:
    virtual ~IMilestoneCell() = default;
    virtual void OnSetMilestonePositions(const Vector2<float>& position) = 0;
};
class MilestoneGraphCellsRelativeListBinder final : public RelativeListBinder {
public:
    static void Describe(DescriptionOf<MilestoneGraphCellsRelativeListBinder>& type);
    std::vector<Handle<SceneObject>> milestonePositions; // must have at least one object per element

protected:
    void Populate() override;
};

// Shows each target while the list has at least ArrayLength elements.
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
