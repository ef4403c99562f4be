#pragma once
// Binders that make a component's id from a value, so that tips can point at the component, and rewards can fly to it.
//
//     {"type": "TapTipTarget"}, {"type": "TapTipTargetIdBinder", "DataKey": ".Id", "PrefixID": "resource_"}
//
// Each writes into its own kind of component on the same object, and does nothing if there is none.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class PrefixedIdBinder : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<PrefixedIdBinder>& type);
    std::string PrefixID;

protected:
    std::string Id() const { return PrefixID + DataContext()->AsString(); }
    // Writes the id into a described string of the component with that class name.
    void WriteTo(std::string_view component, std::string_view field) const;
};

// A component that takes its id from data.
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
    void Apply() override { WriteTo("TapTipTarget", "TapTipId"); }
};

class LootVomitTargetIdBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<LootVomitTargetIdBinder>& type);

protected:
    void Apply() override { WriteTo("LootVomitTarget", "TargetId"); }
};

class FlyoffSourceIdBinder final : public PrefixedIdBinder {
public:
    static void Describe(DescriptionOf<FlyoffSourceIdBinder>& type);

protected:
    void Apply() override { WriteTo("FlyoffSource", "_sourceId"); }
};

} // namespace Brackwen::Client
