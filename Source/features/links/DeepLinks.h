#pragma once
// Opens places in the game by name: "internal://intent/zidor_pass". Each feature registers its own names.
//
//     links->Add("zidor_pass", [panels](const DeepLinks::Params&) { panels->ActivatePanel("SeasonPassDialog", …); });
//     links->OpenLink("internal://intent/zidor_pass", {{"entry", "roundel"}});
//
// Content may map names to links ("deep_link_config"), and web addresses open in the browser. Unknown names do nothing.
// Links from outside the game, such as "tolvanebingo://coupon/SPRING", only find the names that were added with
// AddExternal.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "features/links/LinkAddress.h"
#include "runtime/collections/Dictionary.h"
#include "screens/binding/BinderServices.h"

#include <functional>

namespace Brackwen::Client {

class DeepLinks final : public Object, public IDeepLinks {
public:
    static constexpr const char* SupportedExternalLinkScheme = "tolvanebingo";

    using Params = std::vector<std::pair<std::string, std::string>>;
    using Place = std::function<void(const Params&)>;

    explicit DeepLinks(Ref<IProtoResolver> content) : _content(std::move(content)) {}

    void Add(const std::string& name, Place place) { _places.Add(name, std::move(place)); }
    void AddExternal(const std::string& name, Place place) { _externalPlaces.Add(name, std::move(place)); }

    void OpenLink(const std::string& uri, const Params& params) override;
    void OnDeepLinkActivated(const std::string& url); // the link with which the operating system opened the game

    // The value of the last parameter with this name; empty if there is none.
    static std::string Find(const Params& params, const std::string& name);
    static bool IsTrue(const Params& params, const std::string& name) { return Find(params, name) == "True"; }
    static constexpr const char* cPath = "/"; // the parameter that holds the path of an external link

private:
    void Dispatch(const LinkAddress& address, const Params& params) const;

    const Ref<IProtoResolver> _content;
    Dictionary<std::string, Place> _places, _externalPlaces;
};

} // namespace Brackwen::Client
