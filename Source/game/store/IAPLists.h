#pragma once
// The products that are sold for money, in a file that can be read before the content is loaded: the game asks the
// platform's store for its prices early.
//
//     WriteFileWhole(folder + "/iap_lists.json", DescribeIAPLists(*content).ToJson());
//     store->Initialize(ProductsIn(JsonValue::Parse(text), "google"), …);
#include "content/IProtoResolver.h"
#include "game/store/ProtoIAPList.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Proto {

// {"iap_lists": {"chips_small": {"price": 4.99, "provider_ids": {"default": […], "apple": […], "google": […]}}}}
JsonValue DescribeIAPLists(IProtoResolver& content);

std::vector<std::string> ProductsIn(const JsonValue& lists, const std::string& provider); // each once

double DollarsOf(FixedPointNumber price); // 4.99, not 4.990000000223517

// In the order of the content. Empty if the content is still from the last session and has none.
std::vector<Ref<ProtoIAPList>> AllIAPLists(IProtoResolver& content);

} // namespace Brackwen::Sim::Proto
