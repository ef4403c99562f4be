#pragma once
// Resources that the HUD shows instead of its usual ones, while a panel that has to do with them is open.
//
//     const auto set = New<InventoryBasedHUDResourceSet>(services, std::vector{HardCodedProtoIDs::Resources::Diamonds});
//     actions->TriggerAction("activate_hud_resources", set);
//     actions->TriggerAction("deactivate_hud_resources", set);
//
// Panels needn't do that: their field "ResourcesOnMetaHud" does.
#include "core/events/Subscriber.h"
#include "features/hud/ResourceModel.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

class InventoryBasedHUDResourceSet final : public Object {
public:
    // Each resource once; those that the player's game doesn't have are left out.
    InventoryBasedHUDResourceSet(const Ref<Container>& services, const std::vector<int32_t>& resourceProtoIds);
    static void Describe(DescriptionOf<InventoryBasedHUDResourceSet>& type);

    std::vector<int32_t> ResourceProtoIDs() const;
    void SetResourceProtoIDs(const std::vector<int32_t>& ids);
    int32_t Count() const { return static_cast<int32_t>(Models.size()); }

    // While it is displayed its amounts go up when the rewards have landed.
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
