#include "game/store/IAPLists.h"

#include "content/ProtoCollection.h"
#include "game/HardCodedProtoIDs.h"
#include "runtime/text/Parse.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

double DollarsOf(FixedPointNumber price) { return Parse<double>(TextOf(price.ToFloat())); }

std::vector<Ref<ProtoIAPList>> AllIAPLists(IProtoResolver& content) {
    std::vector<Ref<ProtoIAPList>> lists;
    if (const auto all = content.GetOrDefaultByID<ProtoCollection<ProtoIAPList>>(HardCodedProtoIDs::IAPLists))
        for (const Ref<ProtoIAPList>& list : *all) lists.push_back(list);
    return lists;
}

JsonValue DescribeIAPLists(IProtoResolver& content) {
    JsonObject lists;
    for (const Ref<ProtoIAPList>& list : AllIAPLists(content)) {
        JsonObject providers;
        for (const char* provider : {"default", "apple", "google"}) {
            JsonArray products;
            if (const auto* sold = list->IAPsByProvider.Find(provider))
                for (const std::string& product : *sold) products.Add(product);
            providers.Set(provider, products);
        }
        lists.Set(list->Name(), JsonObject{{"price", DollarsOf(list->Price)}, {"provider_ids", providers}});
    }
    return JsonObject{{"iap_lists", lists}};
}

std::vector<std::string> ProductsIn(const JsonValue& lists, const std::string& provider) {
    std::vector<std::string> products;
    for (const auto& [name, list] : lists["iap_lists"].As<JsonObject>())
        if (const JsonArray* sold = list["provider_ids"][provider].TryAs<JsonArray>())
            for (const JsonValue& product : *sold)
                if (std::ranges::find(products, product.As<std::string>()) == products.end())
                    products.push_back(product.As<std::string>());
    return products;
}

} // namespace Brackwen::Sim::Proto
