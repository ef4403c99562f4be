#pragma once
// Binders that set the id of a component from a value, so that tips can point at the component, or rewards can fly to
// it.
//
//     {"type": "TapTipTarget"}, {"type": "TapTipTargetIdBinder", "DataKey": ".Id", "PrefixID": "resource_"}
//
// Each binder sets the id of one kind of component on the same object, and does nothing if there is no such component.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class PrefixedIdBinder : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<PrefixedIdBinder>& type);
    std::string PrefixID;

protected:
    std::string Id() const { return PrefixID + DataContext()->AsString(); }
    // Writes the id to a described string field of the component with this class name.
    void WriteIdTo(std::string_view component, std::string_view field) const;
};

// A component whose id is set by an IDBinder.
class IBindableID {
public:
    virtual ~IBindableID() = default;
    virtual void SetBindableID(const std::string& id) = 0;
};
class IDBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<IDBinder>& type);

protected:
    void Apply() override;
};

class TapTipTargetIdBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<TapTipTargetIdBinder>& type);

protected:
    void Apply() override { WriteIdTo("TapTipTarget", "TapTipId"); }
};

class LootVomitTargetIdBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<LootVomitTargetIdBinder>& type);

protected:
    void Apply() override { WriteIdTo("LootVomitTarget", "TargetId"); }
};

class FlyoffSourceIdBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<FlyoffSourceIdBinder>& type);

protected:
    void Apply() override { WriteIdTo("FlyoffSource", "_sourceId"); }
};

} // namespace Brackwen::Client
