#include "loyalty/views/ImageCache.h"

#include "engine/LoopbackServer.h"
#include "engine/TestWorld.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <thread>

namespace Orvenna::Testing {
namespace {

using Qz::Engine::Testing::LoopbackServer;
using Qz::Engine::Testing::TestFolder;
namespace fs = std::filesystem;

std::string OrangeJpeg() {
    GdkPixbuf* picture = gdk_pixbuf_new(GDK_COLORSPACE_RGB, false, 8, 16, 12);
    gdk_pixbuf_fill(picture, 0xff8000ff);
    gchar* bytes = nullptr;
    gsize size = 0;
    gdk_pixbuf_save_to_buffer(picture, &bytes, &size, "jpeg", nullptr, nullptr);
    const std::string jpeg(bytes, size);
    g_free(bytes);
    g_object_unref(picture);
    return jpeg;
}

struct ImageCacheTest : testing::Test {
    const TestFolder folder;
    SynchronizationContext main;
    SynchronizationContext::Scope scope{main};
    std::atomic<int> requests = 0;
    LoopbackServer server{[this, jpeg = OrangeJpeg()](const LoopbackServer::Request& request) {
        ++requests;
        return request.Target() == "/mug.jpg" ? LoopbackServer::Answer(200, jpeg) : LoopbackServer::Answer(404, "no");
    }};

    Ref<Picture> Load(const std::string& url) { // creates a new cache, as the store does when it opens
        const auto cache = New<AwardsImageCache>(New<HttpClient>(), folder.path + "ImageCache/");
        const Task<Ref<Picture>> picture = cache->Load(url);
        while (!picture.HasEnded()) {
            main.Pump();
            std::this_thread::yield();
        }
        return picture.Result();
    }
    fs::path StoredFile() const { return fs::directory_iterator(folder.path + "ImageCache/")->path(); }
};

} // namespace

TEST_F(ImageCacheTest, APictureIsDownloadedOnceInThreeDays) {
    const std::string mug = server.Url() + "/mug.jpg";
    EXPECT_EQ(Load(mug)->Size(), (Vec2{16, 12}));
    const uint32_t colour = Load(mug)->Draw(1).At(8, 6);
    EXPECT_NEAR(colour & 0xff, 0xff, 3);
    EXPECT_NEAR(colour >> 8 & 0xff, 0x80, 3);
    EXPECT_EQ(requests, 1);

    fs::last_write_time(StoredFile(), fs::file_time_type::clock::now() - std::chrono::hours(73));
    EXPECT_TRUE(Load(mug));
    EXPECT_EQ(requests, 2);
    std::ofstream(StoredFile()) << "broken";
    EXPECT_TRUE(Load(mug));
    EXPECT_EQ(requests, 3);
}

// A page may show the same award in several lanes.
TEST_F(ImageCacheTest, SimultaneousRequestsShareOneDownload) {
    const auto cache = New<AwardsImageCache>(New<HttpClient>(), folder.path + "ImageCache/");
    const Task<Ref<Picture>> pictures[] = {cache->Load(server.Url() + "/mug.jpg"),
                                           cache->Load(server.Url() + "/mug.jpg")};
    while (!std::ranges::all_of(pictures, &Task<Ref<Picture>>::HasEnded)) {
        main.Pump();
        std::this_thread::yield();
    }
    EXPECT_TRUE(pictures[0].Result());
    EXPECT_TRUE(pictures[1].Result());
    EXPECT_EQ(requests, 1);
}

TEST_F(ImageCacheTest, MissingPicturesAndInvalidAddressesReturnNull) {
    EXPECT_FALSE(Load(server.Url() + "/nowhere.jpg"));
    EXPECT_EQ(requests, 1);
    EXPECT_FALSE(Load(""));
    EXPECT_FALSE(Load("file:///etc/passwd"));
    EXPECT_EQ(requests, 1);
}

} // namespace Orvenna::Testing
