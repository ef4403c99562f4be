#pragma once
// Opens places in the game with links such as "internal://intent/zidor_pass". Each feature registers the names of its
// places.
//
//     links->Add("zidor_pass", [panels](const DeepLinks::Params&) { panels->ActivatePanel("SeasonPassDialog", …); });
//     links->OpenLink("internal://intent/zidor_pass", {{"entry", "roundel"}});
//
// The content can redirect links ("deep_link_config"). Web addresses open in the browser. Unknown names are ignored.
// Links from outside the game, such as "tolvanebingo://coupon/SPRING", only reach handlers that were added with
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
    using Handler = std::function<void(const Params&)>; // opens the place that the link leads to

    explicit DeepLinks(Ref<IProtoResolver> content) : _content(std::move(content)) {}

    void Add(const std::string& name, Handler handler) { _handlers.Add(name, std::move(handler)); }
    void AddExternal(const std::string& name, Handler handler) { _externalHandlers.Add(name, std::move(handler)); }

    void OpenLink(const std::string& uri, const Params& params) override;
    void OnDeepLinkActivated(const std::string& url); // opens a link that the operating system has passed to the game

    // Returns the value of the last parameter with this name, or an empty string if there is none.
    static std::string Find(const Params& params, const std::string& name);
    static bool IsTrue(const Params& params, const std::string& name) { return Find(params, name) == "True"; }
    static constexpr const char* cPath = "/"; // name of the parameter that contains the path of an external link

private:
    void Dispatch(const LinkAddress& address, const Params& params) const;

    const Ref<IProtoResolver> _content;
    Dictionary<std::string, Handler> _handlers, _externalHandlers;
};

} // namespace Brackwen::Client
