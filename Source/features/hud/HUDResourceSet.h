#pragma once
// Resources that the HUD shows instead of its usual ones, while a panel that has to do with them is open.
//
//     const auto set = New<InventoryBasedHUDResourceSet>(services, std::vector{HardCodedProtoIDs::Resources::Diamonds});
//     actions->TriggerAction("activate_hud_resources", set);
//     actions->TriggerAction("deactivate_hud_resources", set);
//
// Panels set their field "ResourcesOnMetaHud" instead.
#include "core/events/Subscriber.h"
#include "features/hud/ResourceModel.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

class InventoryBasedHUDResourceSet final : public Object {
public:
    // Skips duplicates, and ids for which the player has no resource.
    InventoryBasedHUDResourceSet(const Ref<Container>& services, const std::vector<int32_t>& resourceProtoIds);
    static void Describe(DescriptionOf<InventoryBasedHUDResourceSet>& type);

    std::vector<int32_t> ResourceProtoIDs() const;
    void SetResourceProtoIDs(const std::vector<int32_t>& ids);
    int32_t Count() const { return static_cast<int32_t>(Models.size()); }

    // Called when the HUD shows this set. Until the set is hidden, each amount is also set when the event of its change
    // is played back (HolographicBindings.h).
    void OnDisplayedOnHUD();
    void OnHiddenFromHUD() { _displayed->Invoke(); }

    ArrayModel::Elements Models; // ResourceModels
    EventList<> ResourceSetChanged;

private:
    void Fill(const std::vector<int32_t>& ids);

    const WeakRef<Container> _services;
    const Ref<MetaSimulation> _player;
    const Ref<WeakToken> _displayed = New<WeakToken>();
    Subscriber _subscriber;
};

class HUDResourceSets final : public Object, public IHUDResourceSets {
public:
    static void Describe(DescriptionOf<HUDResourceSets>& type);
    Ref<Object> Make(const std::vector<int32_t>& resourceProtoIds) override;

private:
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
