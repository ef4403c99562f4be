#pragma once
// Leads to places in the game by name: "internal://intent/zidor_pass". Each feature says where its names lead.
//
//     links->Add("zidor_pass", [panels](const DeepLinks::Params&) { panels->ActivatePanel("SeasonPassDialog", …); });
//     links->OpenLink("internal://intent/zidor_pass", {{"entry", "roundel"}});
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "screens/binding/BinderServices.h"

#include <functional>

namespace Brackwen::Client {

class DeepLinks final : public Object, public IDeepLinks {
public:
    using Params = std::vector<std::pair<std::string, std::string>>;
    using Place = std::function<void(const Params&)>;

    void Add(const std::string& name, Place place) { _places.Add(name, std::move(place)); }
    void OpenLink(const std::string& uri, const Params& params) override; // a warning for a place that nobody knows

private:
    Dictionary<std::string, Place> _places;
};

} // namespace Brackwen::Client
