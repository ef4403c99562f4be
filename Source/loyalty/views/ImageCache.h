#pragma once
// Loads the images of awards, lanes and sections. Downloaded images are cached in a folder for three days.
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

    AwardsImageCache(Ref<IQzHttpClient> http, std::string folder); // deletes expired files in the folder

    Task<Ref<Picture>> Load(std::string url); // returns null if the image can't be loaded

private:
    const Ref<IQzHttpClient> _http;
    const std::string _folder;
    Dictionary<std::string, Task<QzHttpResponse>> _downloads; // by file path
};

} // namespace Orvenna
