#pragma once
// Pictures of awards, lanes and sections. Each is downloaded at most once in three days, and otherwise read from a
// folder.
//
//     Ref<AwardsImageCache> pictures = New<AwardsImageCache>(http, folder + "/ImageCache/");
//     if (const Ref<Picture> picture = co_await pictures->Load(award->ImageURL)) image->SetPicture(picture);
#include "engine/assets/Picture.h"
#include "engine/device/Http.h"
#include "loyalty/Names.h"

namespace Orvenna {

class AwardsImageCache : public Object {
public:
    static constexpr TimeSpan cValid = TimeSpan::FromDays(3);

    AwardsImageCache(Ref<IQzHttpClient> http, std::string folder); // deletes files there that are too old

    Task<Ref<Picture>> Load(std::string url); // null if it can't be loaded

private:
    const Ref<IQzHttpClient> _http;
    const std::string _folder;
    Dictionary<std::string, Task<QzHttpResponse>> _downloads; // by path
};

} // namespace Orvenna
