#pragma once
// Binders that show, hide or disable elements depending on several values. Each value can be inverted.
//
//     {"type": "MultiKeyVisibilityBinder", "DataKeys": ["Offer.IsNew", {"Key": "Offer.IsSold", "Inverse": true}],
//      "LogicalOp": "AND", "Target": "Badge"}
//
// The binders act as soon as one value is available. Missing values count as false, or as true if they are inverted.
#include "screens/binding/binders/ValueBinders.h"
#include "screens/binding/binders/VisibilityBinders.h"

namespace Brackwen::Client {

struct DataKeyDefinition {
    static void Describe(DescriptionOf<DataKeyDefinition>& type);
    DataKeyRoot Key;
    bool Inverse = false;
};

// Reads each value with a BoolBinder on the same object. Equal keys share a BoolBinder.
class KeyConditions : public Component {
public:
    static void Describe(DescriptionOf<KeyConditions>& type);
    std::vector<DataKeyDefinition> DataKeys;

    void Created() override;
    void Destroyed() override;

protected:
    virtual void Apply() = 0;
    int32_t CountTrue() const;
    bool AllAreTrue() const { return CountTrue() == static_cast<int32_t>(DataKeys.size()); }

private:
    void BinderValueChanged(bool) { Apply(); }

    std::vector<Handle<BoolBinder>> _binderList; // one BoolBinder for each key
};

enum class eLogicalType : int32_t { AND, OR, XOR }; // XOR: exactly one value is true
void Describe(DescriptionOf<eLogicalType>& type);

class MultiKeyVisibilityBinder final : public KeyConditions {
public:
    static void Describe(DescriptionOf<MultiKeyVisibilityBinder>& type);
    eLogicalType LogicalOp = eLogicalType::OR;
    Handle<SceneObject> Target; // default: the binder's object
    std::vector<Handle<Component>> TargetParticleSystems;

protected:
    void Apply() override;
};

// Enables input if all values are true. The classes below also require all values to be true.
class MultiKeyInteractivityBinder final : public KeyConditions {
public:
    static void Describe(DescriptionOf<MultiKeyInteractivityBinder>& type);
    Handle<SceneObject> Target; // default: the binder's object

protected:
    void Apply() override;
};

class ComponentMultiKeyVisibilityBinder final : public KeyConditions {
public:
    static void Describe(DescriptionOf<ComponentMultiKeyVisibilityBinder>& type);
    Handle<Component> Target;
    bool ResultInverse = false;

protected:
    void Apply() override;
};

class MultiKeyTargetVisibilityBinder : public KeyConditions {
public:
    static void Describe(DescriptionOf<MultiKeyTargetVisibilityBinder>& type);
    std::vector<VisibilityTarget> Targets;
    std::string Identifier; // note for template authors; has no effect

protected:
    void Apply() override;
    virtual void Show(const VisibilityTarget& target, bool isShown) { target.Show(isShown); }
};

// Applies each change after a delay.
class MultiKeyTargetDelayedVisibilityBinder final : public MultiKeyTargetVisibilityBinder {
public:
    static void Describe(DescriptionOf<MultiKeyTargetDelayedVisibilityBinder>& type);
    int32_t millisecondsDelay = 1000;

protected:
    void Show(const VisibilityTarget& target, bool isShown) override;
};

} // namespace Brackwen::Client
