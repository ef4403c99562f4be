#include "game/store/ProtoShopStorefront.h"

#include "game/MetaSimulation.h"
#include "game/store/ProtoShopStockProvider.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Sim::Proto {

void ProtoShopStorefront::ProtoCategory::Describe(DescriptionOf<ProtoCategory>& type) {
    type.Inside<ProtoShopStorefront>();
    ProtoDescription b(type);
    b.Ignored();
    QZ_KEY(TabPrefab, "prefab");
    QZ_KEY(TabButtonPrefab, "button_prefab");
    QZ_KEY(Strings, "strings");
    QZ_KEY(Images, "images");
    QZ_KEY(ProtoStockProviderToRefresh, "stock_provider");
    QZ_KEY(LockedString, "locked_string").Translated();
    QZ_KEY(ShowGlobalPowerups, "show_global_powerups");
    QZ_KEY(Priority, "priority");
    QZ_KEY(FTUETargetID, "ftue_target_id");
    b.Property("CategoryId", &ProtoCategory::CategoryId);
}

void ProtoShopStorefront::Describe(DescriptionOf<ProtoShopStorefront>& type) {
    ProtoDescription b(type);
    b.Category("shop_storefronts");
    QZ_KEY(DisplayName, "display_name");
    QZ_KEY(Tabs, "tabs");
    b.Field("StartingTab", &ProtoShopStorefront::StartingTab).Mark(Serialization::SerializedField());
}

void ProtoShopStorefront::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    std::string startingTab;
    if (!json.GetValue("starting_tab", startingTab) || startingTab.empty()) return;
    for (const auto& [name, tab] : Tabs)
        if (EqualsIgnoringCase(name, startingTab)) StartingTab = tab;
}

ProtoShopStorefront::Category ProtoShopStorefront::GetCategory(const std::string& name) const {
    const Category* tab = Tabs.Find(name);
    return tab ? *tab : Category();
}

} // namespace Brackwen::Sim::Proto
