#pragma once
// The list of products that are sold for money, as a file that can be read before the content is loaded. The game needs
// it early to request the prices from the platform's store.
//
//     WriteFileWhole(folder + "/iap_lists.json", DescribeIAPLists(*content).ToJson());
//     store->Initialize(ProductsIn(JsonValue::Parse(text), "google"), …);
#include "content/IProtoResolver.h"
#include "game/store/ProtoIAPList.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Proto {

// {"iap_lists": {"chips_small": {"price": 4.99, "provider_ids": {"default": […], "apple": […], "google": […]}}}}
JsonValue DescribeIAPLists(IProtoResolver& content);

std::vector<std::string> ProductsIn(const JsonValue& lists, const std::string& provider); // without duplicates

double DollarsOf(FixedPointNumber price); // 4.99, not 4.990000000223517

// Returns the lists in the order of the content. The content of the last session may have no lists.
std::vector<Ref<ProtoIAPList>> AllIAPLists(IProtoResolver& content);

} // namespace Brackwen::Sim::Proto
