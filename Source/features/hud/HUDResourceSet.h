#pragma once
// A set of resources that temporarily replaces the HUD's usual resources, for example while a panel that uses them is
// open.
//
//     const auto set = New<InventoryBasedHUDResourceSet>(services, std::vector{HardCodedProtoIDs::Resources::Diamonds});
//     actions->TriggerAction("activate_hud_resources", set);
//     actions->TriggerAction("deactivate_hud_resources", set);
//
// Panels do this automatically for the resources listed in their field "ResourcesOnMetaHud".
#include "core/events/Subscriber.h"
#include "features/hud/ResourceModel.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

class InventoryBasedHUDResourceSet final : public Object {
public:
    // Skips duplicate ids, and ids for which the player has no resource.
    InventoryBasedHUDResourceSet(const Ref<Container>& services, const std::vector<int32_t>& resourceProtoIds);
    static void Describe(DescriptionOf<InventoryBasedHUDResourceSet>& type);

    std::vector<int32_t> ResourceProtoIDs() const;
    void SetResourceProtoIDs(const std::vector<int32_t>& ids);
    int32_t Count() const { return static_cast<int32_t>(Models.size()); }

    // Called when the HUD shows the set. Until the set is hidden, each amount is also updated when the event for its
    // change is played back (HolographicBindings.h).
    void OnDisplayedOnHUD();
    void OnHiddenFromHUD() { _hiddenToken->Invoke(); }

    ArrayModel::Elements Models; // ResourceModels
    EventList<> ResourceSetChanged;

private:
    void Fill(const std::vector<int32_t>& ids);

    const WeakRef<Container> _services;
    const Ref<MetaSimulation> _player;
    const Ref<WeakToken> _hiddenToken = New<WeakToken>();
    Subscriber _subscriber;
};

class HUDResourceSets final : public Object, public IHUDResourceSets {
public:
    static void Describe(DescriptionOf<HUDResourceSets>& type);
    Ref<Object> CreateResourceSet(const std::vector<int32_t>& resourceProtoIds) override;

private:
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
