#pragma once
// A screen of the store. Its tabs are the categories of the shop items.
//
//     "shop_storefronts": {"main": {"display_name": "^Store^", "starting_tab": "chips", "tabs": {
//         "chips": {"prefab": "ChipsTab", "button_prefab": "TabButton", "strings": {"title": "^Chips^"}, "priority": 2}}}}
//
//     storefront->GetCategory("chips")->Title…              // items refer to it as "shop_storefronts.main.tabs.chips"
#include "content/compiler/InterpolatedLocString.h"
#include "game/SimContext.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

class ProtoShopStockProvider;

class ProtoShopStorefront final : public ProtoObject {
public:
    class ProtoCategory final : public ProtoObject {
    public:
        static void Describe(DescriptionOf<ProtoCategory>& type);

        std::string CategoryId() const { return std::string(ProtoName()); } // the name of the tab

        std::string TabPrefab, TabButtonPrefab;
        Dictionary<std::string, Ref<InterpolatedLocString>> Strings;
        Dictionary<std::string, std::string> Images;
        ProtoRef<ProtoShopStockProvider> ProtoStockProviderToRefresh;
        std::string LockedString; // if set, items that aren't available to the player yet are shown as locked
        bool ShowGlobalPowerups = false;
        int32_t Priority = 0;
        std::string FTUETargetID;
    };
    using Category = ProtoRef<ProtoCategory>;

    static void Describe(DescriptionOf<ProtoShopStorefront>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Category GetCategory(const std::string& name) const; // null if there is no such tab

    Ref<InterpolatedLocStringOf<ISimContext<MetaSimulation>>> DisplayName;
    Dictionary<std::string, Category> Tabs;
    Category StartingTab;
};

} // namespace Brackwen::Sim::Proto
